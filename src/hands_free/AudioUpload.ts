import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, padPcmFrame, splitPcmFrames } from "#/platform/pcm/frames";
import type { Clock } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";

/** Half a minute. */
const MOST_FRAMES = 1500;
/** The first sound of a sentence may come before the hub has ended the one before it. */
const OVERLAP_FRAMES = 15;
const RETRY_DELAYS_MS = [600, 1200];

interface UploadMeans {
  clock: Clock;
  hub: Pick<HandsFreeHubConnectionController, "setupAudioStreamToServer">;
}

/**
 * Brings what is heard to the hub. All since the last finished turn is kept: a new line knows nothing of the
 * sentence that the old one was cut in, so it hears that from its beginning.
 */
export class AudioUpload {
  #rest: Uint8Array = new Uint8Array();
  #frames: Uint8Array[] = [];
  /** So many of them have gone through the present stream. */
  #sent = 0;
  #stream?: UploadStream<string>;
  readonly #openings = createLatestOnly();
  #onSent = () => {};

  constructor(private readonly means: UploadMeans) {}

  add(pcm: Uint8Array): void {
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, pcm]));
    this.#frames.push(...frames);
    this.#rest = remainder;
    this.#dropOldest(this.#frames.length - MOST_FRAMES);
  }

  /** Gives false while something has to wait for a line. */
  flush(): boolean {
    for (const frame of this.#frames.slice(this.#sent)) {
      if (!this.#stream?.next(uint8ArrayToBase64(frame))) return false;
      this.#sent += 1;
    }
    this.#onSent();
    return true;
  }

  whenSent(): Promise<void> {
    return new Promise((resolve) => {
      this.#onSent = resolve;
    });
  }

  /** The hub has written down what it heard until now. */
  endTurn(): void {
    this.#dropOldest(this.#sent - OVERLAP_FRAMES);
  }

  /** Nothing that was heard until now is wanted any more. */
  forget(): void {
    this.#rest = new Uint8Array();
    this.#frames = [];
    this.#sent = 0;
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
      if (!isLatest()) {
        stream.complete();
        return undefined;
      }
      if (isOpen) {
        this.#stream = stream;
        this.#sent = 0;
        this.flush();
        return true;
      }
      stream.complete();
      // The line is gone: whoever keeps it asks again once it is back.
      if (isOpen === false) return undefined;
      if (delay !== undefined) await new Promise<void>((go) => this.means.clock.after(delay, go));
      if (!isLatest()) return undefined;
    }
    return false;
  }

  /** The last frame is filled up with silence. */
  finish(): boolean {
    const last = padPcmFrame(this.#rest);
    if (last) this.#frames.push(last);
    this.#rest = new Uint8Array();
    return this.flush();
  }

  close(): void {
    this.#openings.cancel();
    this.#stream?.complete();
    this.#stream = undefined;
  }

  #dropOldest(count: number): void {
    if (count <= 0) return;
    this.#frames.splice(0, count);
    this.#sent = Math.max(0, this.#sent - count);
  }
}
