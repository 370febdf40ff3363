import type {
  AppNavigation,
  HandsFreeRouteParams,
  LiveTranslateRouteParams,
} from "#/routes/params";
import { openInTab } from "#/routes/openInTab";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import { pushDedupedLiveTranslateRoute } from "../cycles/cycleRoutes";
import { translateAhead } from "../turns/translateTurn";

/** Opens the translation of a submitted turn, or returns to the hands-free conversation that asked for it. */
export function leaveWithTurn(
  navigation: AppNavigation,
  id: number,
  { inputRole, labelId, doneRoute, doneRouteParams, doneTab }: LiveTranslateRouteParams,
): void {
  if (doneRoute === Routes.LiveTranslateHandsFreeOutput) {
    openInTab(navigation, Tabs.LiveTranslate, Routes.LiveTranslateHandsFreeOutput, {
      ...(doneRouteParams as HandsFreeRouteParams | undefined),
      autoStartHandsFree: false,
      cycleId: id,
    });
    return;
  }
  translateAhead(id, () =>
    pushDedupedLiveTranslateRoute(navigation, GlobalRoutes.LiveTranslateOutput, {
      cycleId: id,
      inputRole,
      labelId,
      doneRoute,
      doneRouteParams,
      doneTab,
    }),
  );
}
