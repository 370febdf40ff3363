import type { SideIndex } from "#/offline/contract/labSettings";
import type { OrchestratorState } from "../orchestratorContract";

/** Something is under way that "End session" ends. While a language is to be chosen, the user is asked, not served. */
export const isSessionRunning = (now: OrchestratorState): boolean =>
  now.active && !now.textLanguageSelectionRequired;

const isBeginning = ({ phase }: OrchestratorState) =>
  phase === "initializing" || phase === "listening";

/** Somebody may speak. */
export const isTurnOpen = (now: OrchestratorState): boolean =>
  isSessionRunning(now) && now.input === "spoken" && isBeginning(now);

/** Whose own turn it is. */
export const activeSide = (now: OrchestratorState): SideIndex | undefined =>
  now.active && isBeginning(now) ? now.recordingSide : undefined;

export const isEditable = (now: OrchestratorState): boolean =>
  !now.active || now.input === "spoken" || now.textLanguageSelectionRequired;

export const isPlaybackLocked = (now: OrchestratorState): boolean =>
  now.phase === "initializing" || (now.active && (now.input === "typed" || now.manualTurn));
