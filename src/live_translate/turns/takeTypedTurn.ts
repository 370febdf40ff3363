import { getStore } from "#/state/storeHandle";
import { dropTurn, selectTurn } from "../liveTranslateSection";
import type { SpokenTurn } from "./SpokenTurn";

/** What somebody has typed for the conversation that they return to. Gives it once: from then on that has it. */
export function takeTypedTurn(id: SpokenTurn["id"] | undefined): SpokenTurn | undefined {
  const { dispatch, getState } = getStore();
  const turn = selectTurn(getState(), id);
  if (!turn?.translation) return undefined;
  dispatch(dropTurn(turn.id));
  return turn;
}
