import { HubClient, type HubSessionHandle } from "#/services/hubs/HubClient";
import { buildHubConnection } from "#/services/hubs/hubConnection";
import type { UploadStream } from "#/services/hubs/UploadStream";
import type { Culture } from "#/services/records";

/** Somebody is speaking meanwhile: the first tries come quickly. */
const reconnectDelaysMs = [0, 300, 1000, 2000, 4000];

/** The hub that writes down speech of one language while it is spoken. */
export class LiveTranscriptionHubConnectionController extends HubClient {
  #giveUp = () => {};

  /**
   * Writes down one recording at a time: a text doesn't tell from which it comes. Whoever was before is told to
   * give up.
   */
  takeOver(giveUp: () => void): void {
    this.#giveUp();
    this.#giveUp = giveUp;
  }

  /**
   * Opens no session: recognition needs none. But the hub answers after it has got all that was sent before, and that
   * is what callers want to know.
   */
  async startSession(payload: object, session: HubSessionHandle): Promise<boolean> {
    return !!(await this.invoke(session, "StartSession", payload).catch(() => undefined));
  }

  /** Opens recognition for what comes through the stream: Base64 texts of 16 kHz mono 16-bit samples. */
  setupAudioStreamToServer(
    culture: Culture,
    stream: UploadStream<string>,
    session: HubSessionHandle,
  ): Promise<boolean> {
    return this.inTurn(() =>
      this.send(session, "StreamAudioChunk", culture, stream, session.organizationId ?? null),
    );
  }
}

export const liveTranscriptionHub = new LiveTranscriptionHubConnectionController((organizationId) =>
  buildHubConnection({ path: "/hubs/live-transcription", reconnectDelaysMs }, organizationId),
);
