/** Plays the "speak now" sound without having to create a player first. */
export type StartCue = {
  /** Prepares the sound. `sound` is the app's own file, for systems without a native player. */
  preload(sound: string | number): void;
  /** Returns false where the caller has to play the file. */
  play(): boolean;
};
