import type { LinguisticPipeline } from "#/offline/contract/pipeline";
import { AutomaticTurnResolver } from "./AutomaticTurnResolver";
import type { ResolvedAudio, TurnResolver } from "./turnResolver";

/** The speaker ends the turn with a button. */
class ManualTurnResolver implements TurnResolver {
  isSpeaking = true;

  accept(audio: Uint8Array): ResolvedAudio {
    return { audio, hasSpeech: false, hasEnded: false };
  }
  observeWords(): void {}
  observeSpeakerEvidence(): boolean {
    return false;
  }
  finishTurn(): void {
    this.isSpeaking = false;
  }
}

export function createTurnResolver(
  { turnResolver }: LinguisticPipeline,
  silenceTimeoutMs: number,
): TurnResolver {
  if (turnResolver?.adapter === "manual-turn-resolver") return new ManualTurnResolver();
  if (turnResolver?.adapter === "automatic-turn-resolver")
    return new AutomaticTurnResolver(silenceTimeoutMs);
  throw new Error("Spoken pipelines require a turn resolver");
}
