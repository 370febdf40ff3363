import { HANDS_FREE_PCM_FRAME_SIZE_BYTES, splitPcmFrames } from "#/platform/pcm/frames";
import {
  BYTES_PER_MS,
  millisecondsOf,
  pcmLevel,
  SHORTEST_WORD_MS,
  LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD,
} from "#/platform/pcm/samples";

const FRAME_MS = HANDS_FREE_PCM_FRAME_SIZE_BYTES / BYTES_PER_MS;
/** When nothing has come for so long, nothing more is on its way, however slow the hub. */
const LATEST_TEXT_MS = 3000;
/** A hub that knows all of a sentence finishes it within this time, or hardly ever. */
export const FINISHING_MS = 1500;
/** The first word of all is only half there when its first sound is sent, and seems to wait for longer than others. */
const GATHERING_MS = 250;

/** By then a hub that knows more than it has finished begins to tell it. */
const NEXT_TEXT_MS = 300;
/** After this much quiet, less the shortest word, the next words may be another sentence. */
const PAUSE_MS = 200;

interface Chunk {
  pcm: Uint8Array;
  isSpeech: boolean;
  /** It is speech that begins after a pause, as another sentence does. */
  isResumed: boolean;
}

/**
 * What was said and may have no text yet. A hub's texts don't tell which sound they belong to, so one rule has to
 * do for all hubs: everything is written down when the last words have had as long for their text as any words
 * before them needed, a text came after them, and no other one follows it.
 */
export class UnwrittenAudio {
  #unsent: Chunk[] = [];
  /** Kept for a new line, should this one be lost. */
  #sent: Chunk[] = [];
  /** How many of them the hub had when it wrote last. */
  #sentBeforeText = 0;
  /** Sound in a row, up to the shortest word. */
  #loudMs = 0;
  #quietMs = 0;
  #speechAt = -Infinity;
  #resumedAt = -Infinity;
  /** When many words were sent at once. */
  #burstAt = -Infinity;
  /** Since when words wait for the hub's next text. */
  #waitingSince?: number;
  /** The longest that words have waited for a text in mid-speech. */
  #longestWaitMs?: number;
  #lastTextAt = -Infinity;

  /** `isOwn`: it may be the phone that is heard, as while the start cue sounds. */
  add(pcm: Uint8Array, isOwn = false): void {
    this.#unsent.push({
      pcm,
      ...(isOwn ? { isSpeech: false, isResumed: false } : this.#judge(pcm)),
    });
  }

  takeUnsent(): Uint8Array[] {
    const chunks = this.#unsent;
    this.#unsent = [];
    this.#sent.push(...chunks);
    const now = Date.now();
    const speech = chunks.filter(({ isSpeech }) => isSpeech).map(({ pcm }) => pcm);
    if (millisecondsOf(speech) > 2 * GATHERING_MS) this.#burstAt = now;
    for (const { isSpeech, isResumed } of chunks)
      if (isSpeech) {
        if (isResumed && this.#speechAt > -Infinity) this.#resumedAt = now;
        this.#speechAt = now;
        this.#waitingSince ??= now;
      }
    return chunks.map(({ pcm }) => pcm);
  }

  /** A new line knows nothing of the one before it, whose late texts never come. */
  sendAgain(): void {
    this.#unsent.unshift(...this.#sent);
    this.#sent = [];
    this.#sentBeforeText = 0;
  }

  /** What the hub has told of needn't be sent again. */
  settle(): void {
    this.#sent.splice(0, this.#sentBeforeText);
    this.#sentBeforeText = 0;
  }

  noteText(isFinal: boolean): void {
    const now = Date.now();
    // Whom the microphone hardly hears, the hub may hear all the same.
    if (now - this.#speechAt > LATEST_TEXT_MS) this.#speechAt = now;
    // A sentence is finished only after its end, which tells nothing about the next words.
    else if (!isFinal && this.#waitingSince !== undefined)
      this.#longestWaitMs = Math.max(this.#longestWaitMs ?? 0, now - this.#waitingSince);
    // A finished text belongs to what was said before the last pause, unless the hub has told words since.
    const isNextWaiting = isFinal && this.#resumedAt > this.#lastTextAt;
    this.#waitingSince = isNextWaiting ? this.#resumedAt : undefined;
    this.#lastTextAt = now;
    this.#sentBeforeText = this.#sent.length;
  }

  /** Whether all that was said has its text, as far as that is finished. */
  isWritten(): boolean {
    const now = Date.now();
    const isWaiting =
      this.#waitingSince !== undefined || this.#unsent.some(({ isSpeech }) => isSpeech);
    return (
      !isWaiting && now - this.#speechAt >= this.#neededMs && now - this.#lastTextAt >= NEXT_TEXT_MS
    );
  }

  /** Whether it is worth waiting for the hub's next text. */
  canBeWritten(isTextFinished: boolean): boolean {
    const isHopeless = isTextFinished && this.#longestWaitMs === undefined;
    const now = Date.now();
    const isSoon = now - this.#speechAt < FINISHING_MS || now - this.#lastTextAt < NEXT_TEXT_MS;
    return !isHopeless && isSoon;
  }

  /** How long the last words have to wait until their text can't be missing any more. */
  get #neededMs(): number {
    const isBurst = this.#speechAt - this.#burstAt < LATEST_TEXT_MS;
    const waitMs = isBurst ? Infinity : (this.#longestWaitMs ?? Infinity);
    // A hub that knows more than one sentence may just have finished the first.
    return Math.min(waitMs + GATHERING_MS, LATEST_TEXT_MS);
  }

  /** Whether words wait for the text of a hub that writes whole sentences only, whenever it likes. */
  isAwaited(): boolean {
    return this.#waitingSince !== undefined && this.#longestWaitMs === undefined;
  }

  #judge(pcm: Uint8Array): Omit<Chunk, "pcm"> {
    const chunk = { isSpeech: false, isResumed: false };
    for (const frame of splitPcmFrames(pcm).frames) {
      const isLoud = pcmLevel(frame) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;
      const loudMs = this.#loudMs + (isLoud ? FRAME_MS : -FRAME_MS);
      this.#loudMs = Math.max(0, Math.min(loudMs, SHORTEST_WORD_MS));
      if (this.#loudMs === 0) this.#quietMs += FRAME_MS;
      if (!isLoud || this.#loudMs < SHORTEST_WORD_MS) continue;
      chunk.isSpeech = true;
      chunk.isResumed ||= this.#quietMs >= PAUSE_MS;
      this.#quietMs = 0;
    }
    return chunk;
  }
}
