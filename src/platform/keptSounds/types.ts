/** Sounds made while the app runs. None outlives its run: they hold what people said. */
export type KeptSounds = {
  /** Gives what `audioPlayback` plays. */
  keep(sound: Uint8Array<ArrayBuffer>, kind?: "mp3" | "wav"): Promise<string>;
  /** Asks for just this address, which may be signed as a whole. No cache keeps the answer. Rejects when there is none. */
  fetch(address: string, signal: AbortSignal): Promise<Uint8Array<ArrayBuffer>>;
  remove(source: string): Promise<void>;
  /** Removes all, with what former runs left behind. */
  clear(): Promise<void>;
};
