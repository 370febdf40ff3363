import { useWatched } from "#/state/Watched";
import type { OrchestratorCommands, OrchestratorState } from "../../orchestratorContract";
import { ComposerProgress } from "./ComposerProgress";

interface TurnSilenceCountdownProps {
  lab: OrchestratorCommands;
  silenceTimeoutMs: number;
}

/** How much longer a pause may last before the turn ends by itself. */
export function TurnSilenceCountdown({ lab, silenceTimeoutMs }: TurnSilenceCountdownProps) {
  const turnSilence = useWatched(lab.state, (now) => now.turnSilence);
  const isManual = useWatched(lab.state, (now) => now.active && now.manualTurn);
  if (isManual) return <ComposerProgress label="Manual turn" />;
  return <ComposerProgress {...tellSilence(turnSilence, silenceTimeoutMs)} />;
}

export function tellSilence(silence: OrchestratorState["turnSilence"], timeoutMs: number) {
  const max = Math.max(0, silence?.timeoutMs ?? timeoutMs);
  const now = Math.min(max, Math.max(0, silence?.remainingMs ?? max));
  const value = { min: 0, max, now };
  const seconds = (Math.ceil(now / 100) / 10).toFixed(1);
  if (silence && now === 0) return { value, label: "Turn complete" };
  return {
    value,
    label: `Turn silence ${seconds} s`,
    accessibilityLabel: silence
      ? `Turn silence, ${seconds} seconds remaining`
      : `Turn silence, waiting for speech, ${seconds} seconds`,
  };
}
