import type { AppNavigation, LiveTranslateRouteParams, RouteParams } from "#/routes/params";
import { openInTab } from "#/routes/openInTab";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import { DEFAULT_LIVE_TRANSLATE_ROLE } from "#/state/sheets";
import { getStore } from "#/state/storeHandle";
import { getNextLiveTranslateCycleId } from "../cycles/cycleIds";
import { pushDedupedLiveTranslateRoute } from "../cycles/cycleRoutes";
import { noteTypedTurn } from "../cycles/typedTurn";
import { selectTextToLiveTranslate } from "../liveTranslateSection";
import { translateAhead } from "../output/turns";

/** Where a submitted turn goes: to its translation, or back to the hands-free conversation that asked for it. */
export function leaveWithTurn(
  navigation: AppNavigation,
  inputLanguageCode: string,
  params: LiveTranslateRouteParams,
): void {
  const { initialText: _, useStoredStateTranslation: __, ...kept } = params;
  const next = {
    autoStartHandsFree: false,
    cycleId: getNextLiveTranslateCycleId(params.cycleId),
    inputLanguageCode,
  };
  const isFromHandsFree =
    params.mode === "handsFree" &&
    params.doneRoute === Routes.LiveTranslateHandsFreeOutput &&
    params.doneTab === Tabs.LiveTranslate;
  if (!isFromHandsFree) {
    const output = { ...kept, ...next };
    translateAhead(output, () =>
      pushDedupedLiveTranslateRoute(navigation, GlobalRoutes.LiveTranslateOutput, output),
    );
    return;
  }
  const back: LiveTranslateRouteParams =
    (params.doneRouteParams as RouteParams["LiveTranslateHandsFreeOutput"]) ?? {
      ...kept,
      doneRoute: Routes.LiveTranslate,
      doneRouteParams: {
        handsFreeRecognizerMode: params.recognizerMode,
        selectedMode: "handsFree",
      },
      doneTab: Tabs.LiveTranslate,
    };
  noteTypedTurn({
    cycleId: next.cycleId,
    text: selectTextToLiveTranslate(getStore().getState()),
    role: params.inputRole ?? DEFAULT_LIVE_TRANSLATE_ROLE,
  });
  openInTab(navigation, Tabs.LiveTranslate, Routes.LiveTranslateHandsFreeOutput, {
    ...back,
    ...next,
    mode: "handsFree",
  });
}
