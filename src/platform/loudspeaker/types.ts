import type { VoiceTurn } from "#/platform/voice/voice";

/** Sound to gather after a network gap before playing on, so that it doesn't stutter. */
export const REFILL_SECONDS = 0.3;

/** Plays sound while it arrives. */
export interface SoundStream {
  /** Appends samples to those that are playing. */
  write(samples: Float32Array<ArrayBuffer>): void;
  /** Resolves when everything has been played, or after `stop`. */
  finish(): Promise<void>;
  stop(): void;
}

export type Loudspeaker = {
  /** The voice keeps its pitch at every speed. The sound stops when its turn ends. */
  open(sampleRate: number, speed: number, turn: VoiceTurn): Promise<SoundStream>;
  /** Starts the audio device, so that the next sound begins at once. */
  wake(): Promise<void>;
};
