interface Chunk {
  pcm: Uint8Array;
  isSpeech: boolean;
}

/** The end of a word is faint. */
const FAINT_END_CHUNKS = 5;

/** What was recorded and may have no text yet. It is kept for a new line, and for the backend. */
export class UnwrittenAudio {
  #chunks: Chunk[] = [];
  #sent = 0;
  /** How much of it the hub had when it wrote last. */
  #sentBeforeText = 0;
  /** Since when speech waits for the hub's next text. */
  #waitingSince?: number;
  /** The longest that speech has waited for a text. Undefined for a hub that writes only whole sentences. */
  longestWaitMs?: number;

  add(pcm: Uint8Array, isSpeech: boolean): void {
    this.#chunks.push({ pcm, isSpeech });
  }

  takeUnsent(): Uint8Array[] {
    const chunks = this.#chunks.slice(this.#sent);
    this.#sent = this.#chunks.length;
    if (chunks.some(({ isSpeech }) => isSpeech)) this.#waitingSince ??= Date.now();
    return chunks.map(({ pcm }) => pcm);
  }

  /** A new line knows nothing of the one before it. */
  sendAgain(): void {
    this.#sent = this.#sentBeforeText = 0;
  }

  noteText(isFinal: boolean): void {
    if (!isFinal && this.#waitingSince !== undefined)
      this.longestWaitMs = Math.max(this.longestWaitMs ?? 0, Date.now() - this.#waitingSince);
    this.#waitingSince = undefined;
    this.#sentBeforeText = this.#sent;
  }

  /** Forgets what has its text. */
  settle(): void {
    this.#chunks.splice(0, this.#sentBeforeText);
    this.#sent -= this.#sentBeforeText;
    this.#sentBeforeText = 0;
  }

  /** All of it; without its silent end, if it has one. */
  getAll(hasSilentEnd: boolean): Uint8Array[] {
    const lastSpeech = this.#chunks.map(({ isSpeech }) => isSpeech).lastIndexOf(true);
    const end = Math.max(lastSpeech, this.#sentBeforeText) + FAINT_END_CHUNKS;
    return this.#chunks.slice(0, hasSilentEnd ? end : undefined).map(({ pcm }) => pcm);
  }
}
