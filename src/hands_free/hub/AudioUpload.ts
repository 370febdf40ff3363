import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, padPcmFrame, splitPcmFrames } from "#/platform/pcm/frames";
import { SHORTEST_WORD_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";
import type { HubSessionHandle } from "#/services/hubs/HubClient";
import { UploadStream } from "#/services/hubs/UploadStream";
import { createLatestOnly } from "#/state/latestOnly";
import type { HandsFreeHubConnectionController } from "./HandsFreeHub";

const FRAME_MS = 20;
/** Half a minute. */
const MOST_FRAMES = 1500;
/** Longer than any pause that ends a sentence. */
const MOST_SILENT_FRAMES = 60;
/** The first sound of a word is soft, and belongs to it. */
const LEAD_FRAMES = 10;
/** What the hub hasn't written down by then was no word. */
const TEXT_LIMIT_MS = 5000;
const RETRY_DELAYS_MS = [600, 1200];

interface Frame {
  pcm: Uint8Array;
  isSpeech: boolean;
  sentAt?: number;
}

interface UploadMeans {
  clock: Clock;
  /** After so much silence a sentence has ended. */
  getPauseMs(): number;
  hub: Pick<HandsFreeHubConnectionController, "setupAudioStreamToServer">;
  /** What was said while there was no line is more than can wait for it. */
  onOverflow(): void;
}

/**
 * Brings to the hub what people say, as soon as there is a stream for it. Sentences are kept until the hub has written
 * them down: a new line knows nothing of them, and hears them from their beginning. A text doesn't tell which sound it
 * belongs to. Where a new line might hear again what was written down, or not all that wasn't, the upload is in doubt.
 */
export class AudioUpload {
  #rest: Uint8Array = new Uint8Array();
  #frames: Frame[] = [];
  /** So many of them have gone through the present stream. */
  #sent = 0;
  /** Since when the hub has been telling what it hears. Some tell only whole sentences. */
  #tellingSince?: number;
  /** What was sent by then may be in the hub's last finished text. */
  #begunAt = -Infinity;
  /** When that came, if nobody had paused yet: whoever spoke on may be in the middle of the next sentence. */
  #finishedAt = -Infinity;
  #stream?: UploadStream<string>;
  #isFinished = false;
  readonly #openings = createLatestOnly();

  constructor(private readonly means: UploadMeans) {}

  add(pcm: Uint8Array, isSpeech: boolean): void {
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, pcm]));
    for (const frame of frames) this.#frames.push({ pcm: frame, isSpeech });
    this.#rest = remainder;
    this.#flush();
    this.#shortenSilence();
    this.#forgetOld();
  }

  /** The hub tells what it hears. */
  noteWords(): void {
    this.#tellingSince ??= this.means.clock.now();
  }

  /** The hub has written down a sentence, the oldest of those that it has heard, or the first part of one. */
  endTurn(isWhole: boolean): void {
    const now = this.means.clock.now();
    const begunAt = this.#tellingSince ?? now;
    this.#begunAt = begunAt;
    if (!isWhole) return;
    let end = this.#findEnd();
    if (end === undefined) this.#finishedAt = now;
    while (end !== undefined) {
      const droppedAt = this.#getFirstSentAt();
      this.#drop(end);
      // Nobody tells two sentences at a time: the one before was noise, unless both were sent at once.
      const first = this.#getFirstSentAt();
      const wasNoise = droppedAt < first && first < begunAt && this.#tellingSince !== undefined;
      end = wasNoise ? this.#findEnd() : undefined;
    }
    this.#tellingSince = undefined;
  }

  /** Somebody has said something, and the hub hasn't written it down yet. */
  hasUnwritten(): boolean {
    const since = Math.max(this.#finishedAt, this.means.clock.now() - TEXT_LIMIT_MS);
    return this.#hasWord((sentAt) => sentAt > since);
  }

  /** A new line would hear a part of what the hub has written down, or not all of what it is telling. */
  isInDoubt(): boolean {
    const first = this.#getFirstSentAt();
    return first < this.#begunAt || first > (this.#tellingSince ?? Infinity);
  }

  /** Nothing that was heard until now is wanted any more, nor what the hub makes of it. */
  forget(): void {
    this.close();
    this.#rest = new Uint8Array();
    this.#frames = [];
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
    if (last) this.#frames.push({ pcm: last, isSpeech: false });
    this.#rest = new Uint8Array();
    this.#isFinished = true;
    this.#flush();
  }

  /** The stream is over. What the hub hasn't written down yet is for the next one. */
  close(): void {
    this.#openings.cancel();
    this.#stream?.complete();
    this.#stream = undefined;
    this.#forgetOld();
    for (const frame of this.#frames) frame.sentAt = undefined;
    this.#sent = 0;
    this.#tellingSince = undefined;
    this.#begunAt = this.#finishedAt = -Infinity;
  }

  #flush(): void {
    const sentAt = this.means.clock.now();
    for (const frame of this.#frames.slice(this.#sent)) {
      if (!this.#stream?.next(uint8ArrayToBase64(frame.pcm))) return;
      frame.sentAt = sentAt;
      this.#sent += 1;
    }
    if (this.#isFinished) this.#stream?.complete();
  }

  /** When the oldest sentence began to be sent. */
  #getFirstSentAt(): number {
    return this.#frames.find(({ isSpeech }) => isSpeech)?.sentAt ?? Infinity;
  }

  /** Where the oldest sentence ends, with its pause. */
  #findEnd(): number | undefined {
    const pauseFrames = this.means.getPauseMs() / FRAME_MS;
    let silence = -Infinity;
    const at = this.#frames.findIndex(({ isSpeech }) => {
      silence = isSpeech ? 0 : silence + 1;
      return silence >= pauseFrames;
    });
    return at < 0 ? undefined : at + 1;
  }

  #forgetOld(): void {
    if (!this.#frames.some(({ isSpeech }) => isSpeech)) this.#drop(this.#frames.length);
    // Its text may come before its pause is over.
    const end = this.#findEnd();
    const isSent = end !== undefined && end <= this.#sent;
    if (isSent && !this.#hasWord((sentAt) => sentAt > this.#finishedAt, end)) this.#drop(end);
    while (this.#frames.length > MOST_FRAMES) {
      // Half a sentence is none.
      const oldest = this.#findEnd() ?? this.#frames.length;
      if (oldest > this.#sent && this.#hasWord(() => true, oldest)) this.means.onOverflow();
      this.#drop(oldest);
    }
  }

  /** A new line has much to hear before it comes to what is said now. */
  #shortenSilence(): void {
    let silent = 0;
    while (this.#frames.at(-1 - silent)?.isSpeech === false) silent += 1;
    const spare = Math.max(0, silent - MOST_SILENT_FRAMES);
    // The last sound of a word is soft, too.
    const from = this.#frames.length - silent + LEAD_FRAMES;
    this.#frames.splice(from, spare);
    this.#sent -= Math.min(spare, Math.max(0, this.#sent - from));
  }

  /** All before this place, except for the silence that leads to what follows. */
  #drop(end: number): void {
    let count = end;
    while (count > 0 && end - count < LEAD_FRAMES && !this.#frames[count - 1]!.isSpeech) count -= 1;
    this.#frames.splice(0, count);
    this.#sent = Math.max(0, this.#sent - count);
  }

  #hasWord(isMeant: (sentAt: number) => boolean, end = this.#frames.length): boolean {
    const speech = this.#frames
      .slice(0, end)
      .filter(({ isSpeech, sentAt = Infinity }) => isSpeech && isMeant(sentAt));
    return speech.length * FRAME_MS >= SHORTEST_WORD_MS;
  }
}
