import { HubClient, type HubSessionHandle } from "#/services/hubs/HubClient";
import { buildHubConnection } from "#/services/hubs/hubConnection";
import type { UploadStream } from "#/services/hubs/UploadStream";
import type { Culture } from "#/services/records";

/** The first tries come quickly, since the user is speaking meanwhile. */
const reconnectDelaysMs = [0, 300, 1000, 2000, 4000];

/** The hub that transcribes speech of one language while it is spoken. */
export class LiveTranscriptionHubConnectionController extends HubClient {
  #giveUp = () => {};

  /** Cancels the previous recording. Texts don't say which recording they belong to, so there is one at a time. */
  takeOver(giveUp: () => void): void {
    this.#giveUp();
    this.#giveUp = giveUp;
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
