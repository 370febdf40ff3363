/** Plays the sound that says "speak now" without the delay of a player that must be made first. */
export type StartCue = {
  /** Makes it ready. Takes the app's own sound file, for platforms that play that one. */
  preload(sound: string | number): void;
  /** False where the caller must play the file. */
  play(): boolean;
};
