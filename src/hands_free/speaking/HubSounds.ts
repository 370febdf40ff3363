import type { KeptSounds } from "#/platform/keptSounds/types";
import { base64ToUint8Array } from "#/platform/pcm/base64";
import type { HandsFreeReplayAudio } from "../hub/protocol";

export interface SoundMeans {
  keptSounds: Pick<KeptSounds, "keep" | "clear">;
  /** Gives undefined if there is no such sound. */
  fetchSound(address: string): Promise<Uint8Array<ArrayBuffer> | undefined>;
}

/** Keeps the translations that the hub sent as sound, until the conversation ends. */
export class HubSounds {
  readonly #sources = new Set<string>();

  constructor(private readonly means: SoundMeans) {}

  readonly has = (source: string | undefined): boolean =>
    source !== undefined && this.#sources.has(source);

  /** Saves a request's sound and gives its source for the loudspeaker, or undefined if there is none. */
  async prepare(audio: HandsFreeReplayAudio): Promise<string | undefined> {
    const sound = await this.#read(audio);
    if (!sound?.length) return undefined;
    const isWav = /wav/i.test(audio.audioContentType ?? "");
    const source = await this.means.keptSounds.keep(sound, isWav ? "wav" : "mp3");
    this.#sources.add(source);
    return source;
  }

  /** Deletes all sounds, those of the app's own voice included. If that fails, the next start of the app does it. */
  async clear(): Promise<void> {
    this.#sources.clear();
    await this.means.keptSounds.clear();
  }

  async #read({ audioBase64, audioUrl }: HandsFreeReplayAudio) {
    // It may be a data URL, whose head ends at the comma.
    if (audioBase64) return base64ToUint8Array(audioBase64.slice(audioBase64.indexOf(",") + 1));
    // Any other address could name a file of this device.
    return audioUrl && /^https?:\/\//i.test(audioUrl) ? this.means.fetchSound(audioUrl) : undefined;
  }
}
