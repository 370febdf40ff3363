import { millisecondsOf } from "#/platform/pcm/samples";

/** At a pause this long the hub may end a sentence. */
const PAUSE_MS = 300;
/** Shorter sounds are clicks and knocks, such as the finger's on the button. */
const WORD_MS = 200;
/** No text of the hub comes later than this after what it tells. */
const LATEST_TEXT_MS = 3000;
/** Once all has been sent, the hub's last text comes within this time, or hardly ever. */
export const WRITING_MS = 1500;
/** What was said just before a final text may already belong to the next sentence. */
const OVERLAP_MS = 500;

interface Chunk {
  pcm: Uint8Array;
  isSpeech: boolean;
  /** The first of it after a pause. */
  isResumed: boolean;
}

function lastOf(chunks: Chunk[], longestMs: number): Chunk[] {
  let start = chunks.length;
  for (let ms = 0; start > 0; start -= 1) {
    ms += millisecondsOf([chunks[start - 1]!.pcm]);
    if (ms > longestMs) break;
  }
  return chunks.slice(start);
}

/**
 * What was said and may have no final text yet. The hub's texts don't tell which sound they belong to, so they
 * surely hold everything only when the last one is final, nobody spoke since, and no pause lies so shortly
 * before it that the text of what followed may still be on its way. All else is doubt.
 */
export class UnwrittenAudio {
  #unsent: Chunk[] = [];
  /** Kept for a new line, should this one be lost. */
  #sent: Chunk[] = [];
  #quietMs = 0;
  #loudMs = 0;
  /** Where it is never quiet, nobody can tell the pauses. */
  #hasPauses = false;
  #isUnwritten = false;
  #isSentenceOpen = false;
  #textAt = 0;
  #speechAt = 0;
  /** When speech went on after a pause while the speech before it had no text. */
  #resumedAt = -Infinity;
  #isDropped = false;

  /** Without `isLoud` nobody can tell, as while the start cue sounds. */
  add(pcm: Uint8Array, isLoud?: boolean): void {
    const ms = millisecondsOf([pcm]);
    if (isLoud) {
      if (this.#quietMs >= PAUSE_MS) this.#loudMs = 0;
      this.#quietMs = 0;
      this.#loudMs += ms;
    } else if (isLoud === false) this.#quietMs += ms;
    this.#hasPauses ||= this.#quietMs >= PAUSE_MS;
    const isSpeech = isLoud === true && this.#loudMs >= WORD_MS;
    this.#unsent.push({ pcm, isSpeech, isResumed: isSpeech && this.#loudMs - ms < WORD_MS });
  }

  takeUnsent(): Uint8Array[] {
    const chunks = this.#unsent;
    this.#unsent = [];
    this.#sent.push(...chunks);
    const now = Date.now();
    for (const { isSpeech, isResumed } of chunks)
      if (isSpeech) {
        if (isResumed && this.#isUnwritten) this.#resumedAt = now;
        this.#isUnwritten = true;
        this.#speechAt = now;
      }
    return chunks.map(({ pcm }) => pcm);
  }

  /** A new line knows nothing of the one before it, whose late texts never come. */
  sendAgain(): void {
    if (this.#isDropped) this.#resumedAt = Infinity;
    this.#unsent.unshift(...this.#sent);
    this.#sent = [];
  }

  noteText(text: string, isFinal: boolean): void {
    if (!isFinal && !text) return;
    this.#textAt = Date.now();
    this.#isSentenceOpen = !isFinal;
    if (!isFinal) return;
    // Whom the microphone hardly hears, the hub may hear all the same.
    const canTell = this.#hasPauses && this.#speechAt > 0;
    this.#isUnwritten = !canTell || this.#textAt - this.#resumedAt < LATEST_TEXT_MS;
    this.#isDropped = this.#isUnwritten;
    this.#sent = this.#quietMs < PAUSE_MS ? lastOf(this.#sent, OVERLAP_MS) : [];
  }

  /** Whether the hub's texts surely hold everything that was said. */
  isWritten(): boolean {
    if (this.#isSentenceOpen || this.#unsent.some(({ isSpeech }) => isSpeech)) return false;
    // Whatever was on its way has come by now.
    const isSettled =
      this.#speechAt < this.#textAt &&
      this.#resumedAt < Infinity &&
      Date.now() - this.#textAt >= LATEST_TEXT_MS;
    return !this.#isUnwritten || isSettled;
  }

  /** Whether the next final text can end the doubt. */
  canBeWritten(): boolean {
    const now = Date.now();
    return (
      this.#hasPauses &&
      now - Math.max(this.#speechAt, this.#textAt) < WRITING_MS &&
      now + WRITING_MS - this.#resumedAt >= LATEST_TEXT_MS
    );
  }
}
