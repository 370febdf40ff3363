import type { HandsFreeRouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { createLiveTranslateCycleId } from "#/live_translate/cycles/cycleIds";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";

/** Route parameters of a new conversation that returns to the tab in hands-free mode. */
export const newConversation = (recognizerMode: HandsFreeRecognizerMode): HandsFreeRouteParams => ({
  cycleId: createLiveTranslateCycleId(),
  doneRoute: Routes.LiveTranslate,
  doneRouteParams: { handsFreeRecognizerMode: recognizerMode, selectedMode: "handsFree" },
  doneTab: Tabs.LiveTranslate,
  recognizerMode,
});
