import type { AppNavigation, DoneTarget, LiveTranslateRouteParams } from "#/routes/params";
import { GlobalRoutes } from "#/routes/routes";
import { getStore } from "#/state/storeHandle";
import { createLiveTranslateCycleId, getNextLiveTranslateCycleId } from "../cycles/cycleIds";
import { type CycleRoute, pushDedupedLiveTranslateRoute } from "../cycles/cycleRoutes";
import { beginTurn } from "../liveTranslateSection";
import type { NewTurn } from "./SpokenTurn";

interface OpenTurnOptions extends DoneTarget {
  inputMode: LiveTranslateRouteParams["inputMode"];
  /** The turn before it in the same exchange. */
  after?: number;
  pruneRouteNames?: CycleRoute[];
}

/** Begins a turn and opens its input screen. */
export function openTurn(
  navigation: AppNavigation,
  turn: Omit<NewTurn, "id">,
  { inputMode, after, pruneRouteNames, doneRoute, doneRouteParams, doneTab }: OpenTurnOptions,
): void {
  const id =
    after === undefined ? createLiveTranslateCycleId() : getNextLiveTranslateCycleId(after);
  getStore().dispatch(beginTurn({ ...turn, id }));
  pushDedupedLiveTranslateRoute(
    navigation,
    GlobalRoutes.LiveTranslateInput,
    {
      cycleId: id,
      inputMode,
      inputRole: turn.speaker,
      labelId: turn.questionId,
      doneRoute,
      doneRouteParams,
      doneTab,
    },
    { pruneRouteNames },
  );
}
