import { joinBytes } from "#/platform/pcm/frames";
import { BYTES_PER_MS } from "#/platform/pcm/samples";

/**
 * What is fainter than this part of the loudest sound isn't the speaker. Without it, the wait for a text seems to begin
 * with the noise before the first word, and in a loud room every text takes 2 s instead of 0.9.
 */
const FAINTEST_VOICE = 1 / 3;

interface Chunk {
  pcm: Uint8Array;
  level: number;
  sentAt?: number;
}

/** What was recorded and may have no text yet. It is kept for a new line, and for the backend. */
export class UnwrittenAudio {
  #chunks: Chunk[] = [];
  #sent = 0;
  /** How much of it the hub had when it wrote last. */
  #sentBeforeText = 0;
  /** The longest that words have waited for a text. Undefined for a hub that writes only whole sentences. */
  longestWaitMs?: number;

  add(pcm: Uint8Array, level: number): void {
    this.#chunks.push({ pcm, level });
  }

  takeUnsent(): Uint8Array {
    const chunks = this.#chunks.slice(this.#sent);
    for (const chunk of chunks) chunk.sentAt = Date.now();
    this.#sent = this.#chunks.length;
    return joinBytes(chunks.map(({ pcm }) => pcm));
  }

  /** A new line knows nothing of the one before it. */
  sendAgain(): void {
    this.#sent = this.#sentBeforeText = 0;
  }

  noteText(isFinal: boolean): void {
    const chunks = this.#chunks.slice(this.#sentBeforeText, this.#sent);
    const loudest = Math.max(...chunks.map(({ level }) => level));
    const first = chunks.find(({ level }) => level > loudest * FAINTEST_VOICE);
    if (!isFinal && first)
      this.longestWaitMs = Math.max(this.longestWaitMs ?? 0, Date.now() - first.sentAt!);
    this.#sentBeforeText = this.#sent;
  }

  /** Forgets what has its text. */
  settle(): void {
    this.#chunks.splice(0, this.#sentBeforeText);
    this.#sent -= this.#sentBeforeText;
    this.#sentBeforeText = 0;
  }

  /** All of it but for a silent end. */
  getAll(silentMs: number): Uint8Array {
    const all = joinBytes(this.#chunks.map(({ pcm }) => pcm));
    return all.subarray(0, Math.max(0, all.length - silentMs * BYTES_PER_MS));
  }
}
