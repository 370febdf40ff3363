import { getStore } from "#/state/storeHandle";
import { dropTurn, selectTurn } from "../liveTranslateSection";
import type { SpokenTurn } from "./SpokenTurn";

/** Gives the turn that was typed for a hands-free conversation, and removes it, so that it is added only once. */
export function takeTypedTurn(id: SpokenTurn["id"] | undefined): SpokenTurn | undefined {
  const { dispatch, getState } = getStore();
  const turn = selectTurn(getState(), id);
  if (!turn?.translation) return undefined;
  dispatch(dropTurn(turn.id));
  return turn;
}
