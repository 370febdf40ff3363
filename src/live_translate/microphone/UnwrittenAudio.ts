import { millisecondsOf } from "#/platform/pcm/samples";

/** The hub's last text comes within this time, or not at all. */
export const WRITING_MS = 1500;
/** By then it has ended every sentence that it began. */
const ENDING_MS = 3000;
/** Shorter sounds are clicks and knocks, such as the finger's on the button. */
const WORD_MS = 200;
/** What had to wait for the line, the hub hears so many times faster than it was said. */
const CATCHING_UP = 2;
/** What was said just before a final text came may already belong to the next sentence. */
const OVERLAP_MS = 500;
/** Chunks before the first loud one: words begin softly. */
const ONSET = 2;
/**
 * Silences at which the hub may end a sentence, and how long its text may then be on the way while the next
 * sentence is heard. At a short one it seldom does, so that only a last word just before the stop waits for it.
 */
const SHORT_SILENCE = { ms: 300, onTheWayMs: 750 };
const LONG_SILENCE = { ms: 600, onTheWayMs: 1500 };

interface Chunk {
  pcm: Uint8Array;
  ms: number;
  isLoud: boolean;
  saidAt: number;
  /** When the hub hears it. Nothing while it hasn't gone through the present line. */
  heardAt?: number;
  /** A final text holds it. It is kept for a while all the same. */
  isWritten?: boolean;
}

/** Loud chunks between two silences. */
interface Stretch {
  chunks: Chunk[];
  silenceBeforeMs: number;
}

const lengthOf = (chunks: Chunk[]) => chunks.reduce((total, { ms }) => total + ms, 0);
const isSpeech = ({ chunks }: Stretch) => lengthOf(chunks) >= WORD_MS;

/** Whether a final text that comes now was written too early to hold this. */
function isTooNew({ chunks: [first], silenceBeforeMs }: Stretch): boolean {
  const { onTheWayMs } = silenceBeforeMs < LONG_SILENCE.ms ? SHORT_SILENCE : LONG_SILENCE;
  return first?.heardAt === undefined || Date.now() - first.heardAt < onTheWayMs;
}

/**
 * What was said and has no final text yet. The hub's texts don't tell which sound they belong to; that is
 * concluded from the silences in it and from the time when the hub heard it.
 */
export class UnwrittenAudio {
  #chunks: Chunk[] = [];
  #isSentenceOpen = false;
  #lastTextAt = 0;

  add(pcm: Uint8Array, isLoud: boolean): void {
    this.#chunks.push({ pcm, ms: millisecondsOf([pcm]), isLoud, saidAt: Date.now() });
  }

  takeUnsent(): Uint8Array[] {
    const unsent = this.#chunks.filter(({ heardAt }) => heardAt === undefined);
    let heardAt = Date.now();
    for (const chunk of unsent) {
      chunk.heardAt = heardAt;
      heardAt += chunk.ms / CATCHING_UP;
    }
    return unsent.map(({ pcm }) => pcm);
  }

  /** A new line knows nothing of the one before it. */
  sendAgain(): void {
    for (const chunk of this.#chunks) chunk.heardAt = undefined;
  }

  noteText(text: string, isFinal: boolean): void {
    this.#lastTextAt = Date.now();
    if (isFinal) this.#endSentence();
    else if (text) this.#isSentenceOpen = true;
  }

  /** Whether a text may still come. */
  isBeingWritten(): boolean {
    const now = Date.now();
    const last = this.#speech().at(-1);
    const isNew = !!last && now - (last.heardAt ?? last.saidAt) < WRITING_MS;
    return isNew || (this.#isSentenceOpen && now - this.#lastTextAt < ENDING_MS);
  }

  /** Whether words may be missing: from a sentence that never ended, or said after the last text. */
  lacksText(): boolean {
    // What the hub heard before its last text and didn't write, it took for noise or for a part of it.
    const later = this.#speech().filter(({ heardAt = Infinity }) => heardAt >= this.#lastTextAt);
    return this.#isSentenceOpen || lengthOf(later) >= WORD_MS;
  }

  #endSentence(): void {
    this.#isSentenceOpen = false;
    const chunks = this.#chunks;
    // The last sound may be the beginning of a word.
    const [, ...later] = this.#stretches().filter(
      (stretch, at, { length }) => at === length - 1 || isSpeech(stretch),
    );
    const next = later.find(isTooNew)?.chunks[0];
    const sent = chunks.filter(({ heardAt }) => heardAt !== undefined).length;
    let written = next ? Math.min(sent, chunks.indexOf(next) - ONSET) : sent;
    for (const chunk of chunks.slice(0, written)) chunk.isWritten = true;
    while (written > 0 && lengthOf(chunks.slice(written - 1, sent)) <= OVERLAP_MS) written -= 1;
    this.#chunks = chunks.slice(written);
  }

  #speech(): Chunk[] {
    return this.#stretches()
      .filter(isSpeech)
      .flatMap(({ chunks }) => chunks);
  }

  #stretches(): Stretch[] {
    const stretches: Stretch[] = [];
    let silence = Infinity;
    for (const chunk of this.#chunks) {
      if (!chunk.isLoud) silence += chunk.ms;
      else if (!chunk.isWritten) {
        if (silence >= SHORT_SILENCE.ms) stretches.push({ chunks: [], silenceBeforeMs: silence });
        stretches.at(-1)?.chunks.push(chunk);
        silence = 0;
      }
    }
    return stretches;
  }
}
