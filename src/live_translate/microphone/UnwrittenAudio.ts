import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_MS, loudnessOf, millisecondsOf } from "#/platform/pcm/samples";

/**
 * Sound below this share of the loudest isn't the speaker. Without this limit, background noise seems to lack a text,
 * and the backend has to transcribe each recording.
 */
const FAINTEST_VOICE = 0.3;
/** Hubs recognize a word before its end. Without this margin, the backend has to transcribe each recording as well. */
const WORD_END_MS = 200;
/** A longer pause may separate two sentences. Without this limit, hubs with few partial texts lose one in twelve. */
const PAUSE_MS = 200;

interface Chunk {
  pcm: Uint8Array;
  loudness: number;
  /** Where it ends in the recording. */
  endMs: number;
}

/** Audio that may have no text yet. It is kept for a new connection and for the backend. */
export class UnwrittenAudio {
  #chunks: Chunk[] = [];
  #loudest = 0;
  // Positions in the recording: its end, the end of the sent audio, and the end of the audio that has its text.
  #endMs = 0;
  #sentMs = 0;
  #writtenMs = 0;
  /** Whether the hub also sends texts of unfinished sentences. */
  hasPartialTexts = false;
  #isSentenceUnderWay = false;

  /** `isCue`: the sound may be the start cue. */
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

  /** A new connection needs all audio again. */
  sendAgain(): void {
    this.#sentMs = this.#writtenMs = 0;
  }

  /**
   * Texts don't say which audio they belong to. New words in an unfinished sentence are the latest that were said. New
   * words in a finished one may be older, as the speaker may have begun the next sentence.
   */
  noteText(isFinal: boolean, hasNewWords: boolean): void {
    this.hasPartialTexts ||= !isFinal;
    if (hasNewWords) this.#writtenMs = isFinal ? this.#findPause() : this.#sentMs + WORD_END_MS;
    this.#isSentenceUnderWay = !isFinal;
  }

  /** Whether all speech has its text. */
  get isWritten(): boolean {
    return this.hasPartialTexts && this.#unwrittenVoice.length === 0;
  }

  /** Drops the audio that has its text. */
  settle(): void {
    this.#chunks = this.#chunks.filter(({ endMs }) => endMs > this.#writtenMs);
  }

  /** All audio except the silence at the end. */
  getAll(silentMs: number): Uint8Array {
    const all = joinBytes(this.#chunks.map(({ pcm }) => pcm));
    return all.subarray(0, Math.max(0, all.length - silentMs * BYTES_PER_MS));
  }

  /** The end of the sentence that a final text belongs to: the one with partial texts, or else the next one. */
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
