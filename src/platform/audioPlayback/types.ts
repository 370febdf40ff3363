import type { VoiceTurn } from "#/platform/voice/voice";

export type PlaybackOptions = {
  /** 1 is the recording's own speed; 0 and nothing mean the same. The voice keeps its pitch. */
  speed?: number;
  /** Sound has begun. */
  onStarted?: () => void;
};

/**
 * Plays a file (a path beginning with "/"), an address, or a sound of the app itself (what `require` gives).
 * Resolves at its end. Fails when it can't be loaded or played, and with the cancellation error when its turn ends.
 */
export type Play = (
  source: string | number,
  turn: VoiceTurn,
  options?: PlaybackOptions,
) => Promise<void>;

/** Reads a file ahead, so that it is heard at once when it is played soon. Fine when there is none. */
export type PrepareToPlay = (path: string) => void;

/** Lets a sound be played from this path for a while though no file lies there: the device has no room for one. */
export type HoldToPlay = (path: string, sound: Uint8Array<ArrayBuffer>) => void;
