import type { SideIndex } from "#/offline/contract/labSettings";
import type { OrchestratorState } from "../orchestratorContract";

/** "End session" is shown. While the user has to choose a text's language, "Send" is there in its place. */
export const isSessionRunning = (now: OrchestratorState): boolean =>
  now.active && !now.textLanguageSelectionRequired;

const isBeginning = ({ phase }: OrchestratorState) =>
  phase === "initializing" || phase === "listening";

/** The microphone is open or about to be. */
export const isTurnOpen = (now: OrchestratorState): boolean =>
  isSessionRunning(now) && now.input === "spoken" && isBeginning(now);

/** The side that speaks alone. */
export const activeSide = (now: OrchestratorState): SideIndex | undefined =>
  now.active && isBeginning(now) ? now.recordingSide : undefined;

export const isEditable = (now: OrchestratorState): boolean =>
  !now.active || now.input === "spoken" || now.textLanguageSelectionRequired;

export const isPlaybackLocked = (now: OrchestratorState): boolean =>
  now.phase === "initializing" || (now.active && (now.input === "typed" || now.manualTurn));
