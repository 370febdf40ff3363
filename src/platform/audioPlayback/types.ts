export type PlaybackOptions = {
  /** 1 is the recording's own speed; 0 and nothing mean the same. The voice keeps its pitch. */
  speed?: number;
  /** Sound has begun. */
  onStarted?: () => void;
  /** Played to its end. Not called after `stop`. */
  onEnded?: () => void;
  /** Could not be loaded or played; nothing further follows. */
  onError?: (error: unknown) => void;
};

export type Playback = {
  stop(): void;
  setSpeed(speed: number): void;
};

/** Plays a file (a path beginning with "/"), an address, or a sound of the app itself (what `require` gives). */
export type Play = (source: string | number, options?: PlaybackOptions) => Playback;

/** Reads a file ahead, so that it is heard at once when it is played soon. Fine when there is none. */
export type PrepareToPlay = (path: string) => void;
