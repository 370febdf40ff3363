import { SHORTEST_WORD_MS } from "#/platform/pcm/samples";
import type { Clock } from "#/platform/scheduling/clock";

const FRAME_MS = 20;
/** Half a minute. */
const MOST_FRAMES = 1500;
/** Longer than any pause that ends a sentence. */
const MOST_SILENT_FRAMES = 60;
/** The first sound of a word is soft, and belongs to it. */
const LEAD_FRAMES = 10;
/** What the hub hasn't written down by then was no word. */
const TEXT_LIMIT_MS = 5000;

interface Frame {
  pcm: Uint8Array;
  isSpeech: boolean;
  /** Through the present line. */
  sentAt?: number;
}

interface SpeechMeans {
  clock: Clock;
  /** After so much silence a sentence has ended. */
  getPauseMs(): number;
  /** What was said while there was no line is more than can wait for it. */
  onOverflow(): void;
}

/**
 * What people have said and the hub hasn't written down: a new line knows nothing of it, and hears it from the
 * beginning. No text tells which sound it belongs to, so each takes away the oldest sentence. Sometimes that can't be
 * right: when the hub ends a sentence while somebody speaks on, or has taken noise for none. Then a new line might hear
 * again what was written down, or only a part of what wasn't, and `isInDoubt` says so.
 */
export class UnwrittenSpeech {
  #frames: Frame[] = [];
  /** Since when the hub has been telling the present sentence. Some tell only whole ones. */
  #tellingSince?: number;
  /** The same of the last finished one. What began to be sent later isn't in its text. */
  #toldSince = -Infinity;
  /** When that was finished, if nobody had paused: whoever spoke on may be in the middle of the next one. */
  #finishedAt = -Infinity;
  #lastNow = -Infinity;

  constructor(private readonly means: SpeechMeans) {}

  add(pcm: Uint8Array, isSpeech: boolean): void {
    this.#frames.push({ pcm, isSpeech });
  }

  /** Hands over what the present line hasn't heard. Gives whether it took all. */
  send(take: (pcm: Uint8Array) => boolean): boolean {
    const sentAt = this.#now();
    const isAllSent = this.#frames.every((frame) => {
      if (frame.sentAt === undefined && take(frame.pcm)) frame.sentAt = sentAt;
      return frame.sentAt !== undefined;
    });
    this.#shortenSilence();
    this.#forgetOld();
    return isAllSent;
  }

  /** The hub tells what it hears. */
  noteWords(): void {
    this.#tellingSince ??= this.#now();
  }

  /** The hub has finished a text: of a whole sentence, or of the first part of one. */
  endTurn(isWhole: boolean): void {
    const now = this.#now();
    this.#toldSince = this.#tellingSince ?? now;
    if (!isWhole) return;
    let end = this.#findEnd();
    if (end === undefined) this.#finishedAt = now;
    while (end !== undefined) {
      const droppedAt = this.#getFirstSentAt();
      this.#drop(end);
      // Nobody tells two sentences at a time: the one before was noise, unless both were sent at once.
      const nextAt = this.#getFirstSentAt();
      const wasNoise =
        this.#tellingSince !== undefined && droppedAt < nextAt && nextAt < this.#toldSince;
      end = wasNoise ? this.#findEnd() : undefined;
    }
    this.#tellingSince = undefined;
  }

  /** Somebody has said something that the hub may still write down. */
  isAwaited(): boolean {
    const since = Math.max(this.#finishedAt, this.means.clock.now() - TEXT_LIMIT_MS);
    return this.#hasWord((sentAt) => sentAt > since);
  }

  /** The last text may hold some of what is left here, or the hub is telling something that isn't here any more. */
  isInDoubt(): boolean {
    const firstAt = this.#getFirstSentAt();
    return firstAt < this.#toldSince || firstAt > (this.#tellingSince ?? Infinity);
  }

  /** For a new line. */
  beginAnew(): void {
    this.#forgetOld();
    for (const frame of this.#frames) frame.sentAt = undefined;
    this.#tellingSince = undefined;
    this.#toldSince = this.#finishedAt = -Infinity;
  }

  forget(): void {
    this.#frames = [];
    this.beginAnew();
  }

  /** Later each time: the hub may answer within the millisecond, and that's still an answer. */
  #now(): number {
    this.#lastNow = Math.max(this.means.clock.now(), this.#lastNow + 0.001);
    return this.#lastNow;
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
    if (
      end !== undefined &&
      this.#isSent(end) &&
      !this.#hasWord((sentAt) => sentAt > this.#finishedAt, end)
    )
      this.#drop(end);
    while (this.#frames.length > MOST_FRAMES) {
      // Half a sentence is none.
      const oldest = this.#findEnd() ?? this.#frames.length;
      if (!this.#isSent(oldest) && this.#hasWord(() => true, oldest)) this.means.onOverflow();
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
  }

  /** All before this place, except for the silence that leads to what follows. */
  #drop(end: number): void {
    let count = end;
    while (count > 0 && end - count < LEAD_FRAMES && !this.#frames[count - 1]!.isSpeech) count -= 1;
    this.#frames.splice(0, count);
  }

  /** Whether the present line has heard all before this place. */
  #isSent(end: number): boolean {
    return this.#frames[end - 1]?.sentAt !== undefined;
  }

  #hasWord(isMeant: (sentAt: number) => boolean, end = this.#frames.length): boolean {
    const speech = this.#frames
      .slice(0, end)
      .filter(({ isSpeech, sentAt = Infinity }) => isSpeech && isMeant(sentAt));
    return speech.length * FRAME_MS >= SHORTEST_WORD_MS;
  }
}
