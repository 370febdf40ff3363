import { HubClient, type HubSessionHandle } from "#/services/hubs/HubClient";
import type { UploadStream } from "#/services/hubs/UploadStream";
import type {
  HandsFreePlaybackAck,
  HandsFreeSetAutoplayRequest,
  HandsFreeStartSessionRequest,
} from "./protocol";
import type { Id } from "#/services/records";

/** The hub of hands-free conversations. Commands give false if their connection is lost. */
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

  /** Each item is one frame of sound in Base64. Skips the queue, since speech can't wait for other commands. */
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

  /** Skips the queue, too. */
  async #tellOfPlayback(session: HubSessionHandle, method: string, ack: HandsFreePlaybackAck) {
    return (await this.invoke(session, method, ack))?.answer === true;
  }
}
