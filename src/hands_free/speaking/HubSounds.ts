import type { KeptSounds } from "#/platform/keptSounds/types";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import type { HandsFreeReplayAudio } from "../hub/protocol";

export interface SoundMeans {
  keptSounds: Omit<KeptSounds, "fetch">;
  /** Nothing when there is no such sound. */
  fetchSound(address: string): Promise<Uint8Array<ArrayBuffer> | undefined>;
}

/** As many bubbles as somebody may want to hear again. */
const MOST_KEPT = 50;

/** Translations that the hub has spoken itself. None outlives its conversation. */
export class HubSounds {
  readonly #sources = new Set<string>();

  constructor(private readonly means: SoundMeans) {}

  readonly has = (source: string | undefined): boolean =>
    source !== undefined && this.#sources.has(source);

  /** Gives what the loudspeaker takes, or nothing when there is no sound in it. */
  async prepare(audio: HandsFreeReplayAudio): Promise<string | undefined> {
    const sound = await this.#read(audio);
    if (!sound?.length) return undefined;
    const isWav = /wav/i.test(audio.audioContentType ?? "");
    const source = await this.means.keptSounds.keep(sound, isWav ? "wav" : "mp3");
    this.#sources.add(source);
    const [oldest] = this.#sources;
    if (oldest && this.#sources.size > MOST_KEPT) {
      this.#sources.delete(oldest);
      await this.means.keptSounds.remove(oldest);
    }
    return source;
  }

  /** All that was spoken goes, in the app's own voice too. What stays behind goes at the next start of the app. */
  async clear(): Promise<void> {
    this.#sources.clear();
    await this.means.keptSounds.clear();
  }

  async #read({ audioBase64, audioUrl }: HandsFreeReplayAudio) {
    // It may come as a data address, whose head ends at the comma.
    if (audioBase64) return base64ToUint8Array(audioBase64.slice(audioBase64.indexOf(",") + 1));
    // Whatever else an address may name on this device isn't the hub's.
    return audioUrl && /^https?:\/\//i.test(audioUrl) ? this.means.fetchSound(audioUrl) : undefined;
  }
}
