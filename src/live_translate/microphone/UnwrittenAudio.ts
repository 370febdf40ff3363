import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_MS, loudnessOf, millisecondsOf } from "#/platform/pcm/samples";

/**
 * What is fainter than this part of the loudest sound isn't the speaker. Without it, silence seems to lack a text, and
 * the backend is asked for each recording.
 */
const FAINTEST_VOICE = 0.3;
/** A word is written down before its end. Without it, the backend is asked for each recording as well. */
const WORD_END_MS = 200;
/** What follows a longer one may be another sentence. Without it, a hub with few partial texts loses one in twelve. */
const PAUSE_MS = 200;

interface Chunk {
  pcm: Uint8Array;
  loudness: number;
  /** Where it ends in the recording. */
  endMs: number;
}

/** What was recorded and may have no text yet. It is kept for a new line, and for the backend. */
export class UnwrittenAudio {
  #chunks: Chunk[] = [];
  #loudest = 0;
  // Of the recording, in milliseconds from its start: its end, what was sent, and what has its text.
  #endMs = 0;
  #sentMs = 0;
  #writtenMs = 0;
  /** Whether the hub also writes sentences under way. */
  hasPartialTexts = false;
  #isSentenceUnderWay = false;

  /** `isCue`: the phone itself may be what is heard. */
  add(pcm: Uint8Array, isCue: boolean): void {
    const loudness = isCue ? 0 : loudnessOf(pcm);
    this.#loudest = Math.max(this.#loudest, loudness);
    this.#endMs += millisecondsOf([pcm]);
    this.#chunks.push({ pcm, loudness, endMs: this.#endMs });
  }

  takeUnsent(): Uint8Array {
    const chunks = this.#chunks.filter(({ endMs }) => endMs > this.#sentMs);
    this.#sentMs = this.#endMs;
    return joinBytes(chunks.map(({ pcm }) => pcm));
  }

  /** A new line knows nothing of the one before it. */
  sendAgain(): void {
    this.#sentMs = this.#writtenMs = 0;
  }

  /**
   * A hub's texts don't tell which sound they belong to. But new words in a sentence under way are the last ones that
   * were said. In a finished sentence they may be older, since the next one may have begun meanwhile.
   */
  noteText(isFinal: boolean, hasNewWords: boolean): void {
    this.hasPartialTexts ||= !isFinal;
    if (hasNewWords) this.#writtenMs = isFinal ? this.#findPause() : this.#sentMs + WORD_END_MS;
    this.#isSentenceUnderWay = !isFinal;
  }

  /** Whether all that the speaker has said has its text. */
  get isWritten(): boolean {
    return this.hasPartialTexts && this.#unwrittenVoice.length === 0;
  }

  /** Forgets what has its text. */
  settle(): void {
    this.#chunks = this.#chunks.filter(({ endMs }) => endMs > this.#writtenMs);
  }

  /** All of it but for a silent end. */
  getAll(silentMs: number): Uint8Array {
    const all = joinBytes(this.#chunks.map(({ pcm }) => pcm));
    return all.subarray(0, Math.max(0, all.length - silentMs * BYTES_PER_MS));
  }

  /** Where the sentence ends that the hub has finished: the one under way, or else the next one. */
  #findPause(): number {
    const ends = this.#unwrittenVoice.map(({ endMs }) => endMs).filter((ms) => ms <= this.#sentMs);
    const from = this.#isSentenceUnderWay ? this.#writtenMs : (ends[0] ?? this.#writtenMs);
    return ends.reduce((end, ms) => (ms - end <= PAUSE_MS ? ms : end), from);
  }

  get #unwrittenVoice(): Chunk[] {
    return this.#chunks.filter(
      ({ loudness, endMs }) => endMs > this.#writtenMs && loudness > this.#loudest * FAINTEST_VOICE,
    );
  }
}
