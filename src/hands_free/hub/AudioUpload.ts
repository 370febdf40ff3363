import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, padPcmFrame, splitPcmFrames } from "#/platform/pcm/frames";
import type { Clock } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { UnwrittenSpeech } from "./UnwrittenSpeech";

const RETRY_DELAYS_MS = [600, 1200];

interface UploadMeans {
  clock: Clock;
  hub: Pick<HandsFreeHubConnectionController, "setupAudioStreamToServer">;
  speech: UnwrittenSpeech;
}

/** Brings to the hub what people say, as soon as there is a stream for it. */
export class AudioUpload {
  #rest: Uint8Array = new Uint8Array();
  #stream?: UploadStream<string>;
  #isFinished = false;
  readonly #openings = createLatestOnly();

  constructor(private readonly means: UploadMeans) {}

  add(pcm: Uint8Array, isSpeech: boolean): void {
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, pcm]));
    for (const frame of frames) this.means.speech.add(frame, isSpeech);
    this.#rest = remainder;
    this.#flush();
  }

  /** Nothing that was heard until now is wanted any more, nor what the hub makes of it. */
  forget(): void {
    this.close();
    this.#rest = new Uint8Array();
    this.means.speech.forget();
  }

  /**
   * Opens a stream in place of the present one. Gives false when the hub refuses it for good, and nothing when the
   * line is gone or another stream was wanted meanwhile.
   */
  async open(session: HubSessionHandle): Promise<boolean | undefined> {
    this.close();
    const isLatest = this.#openings.begin();
    for (const delay of [...RETRY_DELAYS_MS, undefined]) {
      const stream = new UploadStream<string>();
      const isOpen = await this.means.hub
        .setupAudioStreamToServer(stream, session.organizationId, session)
        .catch(() => undefined);
      if (isOpen && isLatest()) {
        this.#stream = stream;
        this.#flush();
        return true;
      }
      stream.complete();
      // The line is gone: whoever keeps it asks again once it is back.
      if (isOpen === false || !isLatest()) return undefined;
      if (delay !== undefined) await new Promise<void>((go) => this.means.clock.after(delay, go));
      if (!isLatest()) return undefined;
    }
    return false;
  }

  /** Nothing more will be said. What still waits for a line is sent all the same. */
  finish(): void {
    const last = padPcmFrame(this.#rest);
    if (last) this.means.speech.add(last, false);
    this.#rest = new Uint8Array();
    this.#isFinished = true;
    this.#flush();
  }

  /** The stream is over. What the hub hasn't written down yet is for the next one. */
  close(): void {
    this.#openings.cancel();
    this.#stream?.complete();
    this.#stream = undefined;
    this.means.speech.beginAnew();
  }

  #flush(): void {
    const stream = this.#stream;
    const isAllSent = this.means.speech.send((pcm) => !!stream?.next(uint8ArrayToBase64(pcm)));
    if (isAllSent && this.#isFinished) stream?.complete();
  }
}
