/** Sounds created while the app runs. They are deleted at the next start, since they hold what people said. */
export type KeptSounds = {
  /** Stores a sound and returns a source for `audioPlayback`. */
  keep(sound: Uint8Array<ArrayBuffer>, kind?: "mp3" | "wav"): Promise<string>;
  /**
   * Downloads a sound without caching it. The address isn't changed, since it may be signed. Rejects when there is no
   * sound.
   */
  fetch(address: string, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>>;
  remove(source: string): Promise<void>;
  /** Removes all sounds, including those of former runs. */
  clear(): Promise<void>;
};
