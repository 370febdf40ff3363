const MOST_BYTES = 4 * 1024 * 1024;
const MOST_CLIPS = 32;

/** The latest speech, so that a replay needn't make it again. */
export class ClipCache {
  /** The least recently used comes first. */
  readonly #clips = new Map<string, Uint8Array>();
  #bytes = 0;

  take(key: string): Uint8Array | undefined {
    const clip = this.#clips.get(key);
    if (clip) {
      this.#clips.delete(key);
      this.#clips.set(key, clip);
    }
    return clip;
  }

  keep(key: string, clip: Uint8Array): void {
    if (clip.length === 0 || clip.length > MOST_BYTES) return;
    this.#drop(key);
    for (const oldest of this.#clips.keys()) {
      if (this.#bytes + clip.length <= MOST_BYTES && this.#clips.size < MOST_CLIPS) break;
      this.#drop(oldest);
    }
    this.#clips.set(key, clip);
    this.#bytes += clip.length;
  }

  clear(): void {
    this.#clips.clear();
    this.#bytes = 0;
  }

  #drop(key: string): void {
    this.#bytes -= this.#clips.get(key)?.length ?? 0;
    this.#clips.delete(key);
  }
}
