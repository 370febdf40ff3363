/** Sounds made while the app runs. None outlives its run: they hold what people said. */
export type KeptSounds = {
  /** Gives what `audioPlayback` plays. */
  keep(sound: Uint8Array<ArrayBuffer>, kind?: "mp3" | "wav"): Promise<string>;
  remove(source: string): Promise<void>;
  /** Removes all, with what former runs left behind. */
  clear(): Promise<void>;
};
