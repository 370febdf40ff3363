/*
 * Keeps a bounded map from request keys to stored sounds and removes the stored sound whenever its
 * entry goes.
 */
import type { KeptSounds } from "#/platform/keptSounds/types";

const MOST_KEPT = 50;

/** Caches recent speech by request key, to replay it without a request. */
export class KeptSpeech {
  readonly #sources = new Map<string, string>();

  constructor(private readonly sounds: Pick<KeptSounds, "keep" | "remove">) {}

  /** Gives a source for `audioPlayback`. */
  find(requestKey: string): string | undefined {
    return this.#sources.get(requestKey);
  }

  async keep(requestKey: string, sound: Uint8Array<ArrayBuffer>): Promise<string> {
    const source = await this.sounds.keep(sound);
    this.add(requestKey, source);
    return source;
  }

  add(requestKey: string, source: string): void {
    // Deleting first moves a repeated key to the end of the map's insertion order, so the first
    // key is the one added longest ago. Finding a key doesn't renew it.
    this.forget(requestKey);
    this.#sources.set(requestKey, source);
    const [oldest] = this.#sources.keys();
    // The 51st entry pushes out the first.
    if (oldest !== undefined && this.#sources.size > MOST_KEPT) this.forget(oldest);
  }

  forget(requestKey: string): void {
    const source = this.#sources.get(requestKey);
    this.#sources.delete(requestKey);
    // Removal isn't awaited and its failure is ignored, as the entry is already gone.
    if (source !== undefined) this.sounds.remove(source).catch(() => undefined);
  }
}
