import type { Outage } from "./Line";

export interface HubHabits {
  /** From the pause to the finished text. */
  finalMs: number;
  /** Until it answers a command, which it obeys at once. */
  answerMs?: number;
  hasNoPartials?: boolean;
  /** Ends a sentence after so many words, pause or not. */
  clauseWords?: number;
  playback?: "late" | "refused" | "missing";
  /** Begins half a second into the second sentence. */
  outage?: Outage;
}
