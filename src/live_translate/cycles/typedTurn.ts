import type { LiveTranslateRole } from "#/state/sheets";

interface TypedTurn {
  /** Of the screen that is to take it. */
  cycleId: number;
  text: string;
  role: LiveTranslateRole;
}

let typed: TypedTurn | undefined;

/** What somebody has typed for the conversation that they return to. A reload doesn't bring it back. */
export function noteTypedTurn(turn: TypedTurn): void {
  typed = turn;
}

/** What was typed for the screen of this cycle. Gives it once. */
export function takeTypedTurn(cycleId: number | undefined): TypedTurn | undefined {
  if (typed?.cycleId !== cycleId) return undefined;
  const turn = typed;
  typed = undefined;
  return turn;
}
