import { useWatched } from "#/platform/Watched";
import type { OrchestratorCommands } from "../../orchestratorContract";
import { ComposerProgress } from "./ComposerProgress";
import { tellSilence } from "./tellSilence";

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
