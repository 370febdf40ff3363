import type { VoiceTurn } from "#/platform/voice/voice";

/** After a gap in the network so much is gathered first, that it doesn't stutter. */
export const REFILL_SECONDS = 0.3;

/** Sound that is heard while it arrives. */
export interface SoundStream {
  /** Plays after what was given before. */
  write(samples: Float32Array<ArrayBuffer>): void;
  /** Resolves when all has been heard, also after `stop`. */
  finish(): Promise<void>;
  stop(): void;
}

export type Loudspeaker = {
  /** The voice keeps its pitch at every speed. The sound stops when its turn ends. */
  open(sampleRate: number, speed: number, turn: VoiceTurn): Promise<SoundStream>;
  /** Makes it ready, so that what is played soon begins at once. */
  wake(): Promise<void>;
};
