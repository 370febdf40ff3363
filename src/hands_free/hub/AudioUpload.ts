import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, padPcmFrame, splitPcmFrames } from "#/platform/pcm/frames";
import { type Clock, pause } from "#/platform/scheduling/clock";
import { UploadStream } from "#/services/hubs/UploadStream";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeStopReason } from "../conversationState";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";
import type { HubLine } from "./HubLine";

const RETRY_DELAYS_MS = [600, 1200];
/** Ten seconds. */
const MOST_FRAMES = 500;

interface UploadMeans {
  clock: Clock;
  hub: Pick<HandsFreeHubConnectionController, "setupAudioStreamToServer">;
  line: Pick<HubLine, "getSession">;
  onOpen(): void;
  onEnd(reason: HandsFreeStopReason): void;
}

/** Sends the microphone's sound to the hub. Without a stream it keeps the last ten seconds, and sends them later. */
export class AudioUpload {
  #rest: Uint8Array = new Uint8Array();
  #waiting: Uint8Array[] = [];
  #stream?: UploadStream<string>;
  #isFinished = false;
  readonly #openings = createLatestOnly();

  constructor(private readonly means: UploadMeans) {}

  add(pcm: Uint8Array): void {
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, pcm]));
    this.#waiting.push(...frames);
    this.#rest = remainder;
    this.#flush();
    this.#waiting = this.#waiting.slice(-MOST_FRAMES);
  }

  /** Closes the stream and drops the sound that wasn't sent yet. */
  forget(): void {
    this.close();
    this.#rest = new Uint8Array();
    this.#waiting = [];
  }

  /** Opens a new stream in place of the present one. If the hub refuses it three times, the conversation ends. */
  async open(): Promise<void> {
    const { clock, hub, line, onOpen, onEnd } = this.means;
    const session = line.getSession();
    // Without a connection, `Session` calls again once it is back.
    if (!session) return;
    this.close();
    const isLatest = this.#openings.begin();
    for (const delay of [...RETRY_DELAYS_MS, undefined]) {
      const stream = new UploadStream<string>();
      const isOpen = await hub
        .setupAudioStreamToServer(stream, session.organizationId, session)
        .catch(() => undefined);
      if (isOpen && isLatest()) {
        this.#stream = stream;
        this.#flush();
        return onOpen();
      }
      stream.complete();
      // The connection is lost, or another stream was asked for.
      if (isOpen === false || !isLatest()) return;
      if (delay !== undefined) await pause(clock, delay);
      if (!isLatest()) return;
    }
    onEnd("audio_stream_failed");
  }

  /** Ends the stream after the last sound, which may still wait for a connection. */
  finish(): void {
    const last = padPcmFrame(this.#rest);
    if (last) this.#waiting.push(last);
    this.#rest = new Uint8Array();
    this.#isFinished = true;
    this.#flush();
  }

  close(): void {
    this.#openings.cancel();
    this.#stream?.complete();
    this.#stream = undefined;
  }

  #flush(): void {
    const stream = this.#stream;
    while (this.#waiting[0] && stream?.next(uint8ArrayToBase64(this.#waiting[0])))
      this.#waiting.shift();
    if (this.#waiting.length === 0 && this.#isFinished) stream?.complete();
  }
}
