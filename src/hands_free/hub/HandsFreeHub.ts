import { HubClient, type HubSessionHandle } from "#/services/hubs/HubClient";
import type { UploadStream } from "#/services/hubs/UploadStream";
import type {
  HandsFreePlaybackAck,
  HandsFreeSetAutoplayRequest,
  HandsFreeStartSessionRequest,
} from "./protocol";
import type { Id } from "#/services/records";

/** The hub that hears a conversation. Commands give false when their connection is gone. */
export class HandsFreeHubConnectionController extends HubClient {
  startSession(request: HandsFreeStartSessionRequest, session: HubSessionHandle): Promise<boolean> {
    return this.#ask(session, "StartSession", request).then((reply) => !!reply);
  }

  stopSession(session: HubSessionHandle): Promise<boolean> {
    return this.#ask(session, "StopSession").then((reply) => !!reply);
  }

  async setAutoplayEnabled(
    request: HandsFreeSetAutoplayRequest,
    session: HubSessionHandle,
  ): Promise<boolean> {
    return (await this.#ask(session, "SetAutoplayEnabled", request))?.answer === true;
  }

  sendPlaybackStarted(ack: HandsFreePlaybackAck, session: HubSessionHandle): Promise<boolean> {
    return this.#tellOfPlayback(session, "HandsFreePlaybackStarted", ack);
  }

  sendPlaybackCompleted(ack: HandsFreePlaybackAck, session: HubSessionHandle): Promise<boolean> {
    return this.#tellOfPlayback(session, "HandsFreePlaybackCompleted", ack);
  }

  sendPlaybackFailed(ack: HandsFreePlaybackAck, session: HubSessionHandle): Promise<boolean> {
    return this.#tellOfPlayback(session, "HandsFreePlaybackFailed", ack);
  }

  /** Items are Base64 of one frame of sound each. Out of turn: speech can't wait for an answer to something else. */
  setupAudioStreamToServer(
    stream: UploadStream<string>,
    organizationId: Id | undefined,
    session: HubSessionHandle,
  ): Promise<boolean> {
    return this.send(session, "StreamAudioChunk", stream, organizationId ?? null);
  }

  #ask(session: HubSessionHandle, method: string, ...args: unknown[]) {
    return this.inTurn(() => this.invoke(session, method, ...args));
  }

  /** Out of turn too: a sound doesn't wait for an answer to something else. */
  async #tellOfPlayback(session: HubSessionHandle, method: string, ack: HandsFreePlaybackAck) {
    return (await this.invoke(session, method, ack))?.answer === true;
  }
}
