import type { VoiceTurn } from "#/platform/voice/voice";

export type PlaybackOptions = {
  /** 1 is the recording's own speed, and so are 0 and undefined. The voice keeps its pitch. */
  speed?: number;
  onStarted?: () => void;
};

/**
 * Plays a file (a path beginning with "/"), a URL, or one of the app's own sounds (what `require` returns). Resolves at
 * its end. Rejects when it can't be loaded or played, and with the cancellation error when the turn ends.
 */
export type Play = (
  source: string | number,
  turn: VoiceTurn,
  options?: PlaybackOptions,
) => Promise<void>;

/** Reads a file into memory, so that playing it soon starts at once. A missing file is no error. */
export type PrepareToPlay = (path: string) => void;

/**
 * Keeps a sound in memory so that it can be played from this path for a while, when the device has no room for the
 * file.
 */
export type HoldToPlay = (path: string, sound: Uint8Array<ArrayBuffer>) => void;
