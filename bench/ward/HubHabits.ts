import type { Outage } from "./Line";

export interface HubHabits {
  /** From the end of a sentence to its final text. */
  finalMs: number;
  /** The delay of its answers to commands. It carries them out at once. */
  answerMs?: number;
  /** Tells a sentence under way only after each so many words. */
  partialWords?: number;
  /** Recognizes a word only after so much more sound. */
  lagMs?: number;
  /** Ends a sentence after so many words, even without a pause. */
  clauseWords?: number;
  playback?: "late" | "refused" | "missing";
  /** Begins half a second into the second sentence. */
  outage?: Outage;
}
