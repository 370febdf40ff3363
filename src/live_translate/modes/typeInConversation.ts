import type { AppNavigation, LiveTranslateRouteParams } from "#/routes/params";
import { GlobalRoutes, Routes, Tabs } from "#/routes/routes";
import type { Side } from "../buttons/useSides";
import { getNextLiveTranslateCycleId } from "../cycles/cycleIds";
import { pushDedupedLiveTranslateRoute } from "../cycles/cycleRoutes";

/** Lets one side type what it would otherwise say. What comes of it joins the conversation. */
export function typeInConversation(
  navigation: AppNavigation,
  { role, language, dialect }: Side,
  conversation: LiveTranslateRouteParams,
): void {
  pushDedupedLiveTranslateRoute(navigation, GlobalRoutes.LiveTranslateInput, {
    cycleId: getNextLiveTranslateCycleId(conversation.cycleId),
    mode: "handsFree",
    recognizerMode: conversation.recognizerMode,
    inputMode: "text",
    inputLanguageCode: language?.languageCode,
    inputRole: role,
    preferredDialectCultureCode: dialect,
    doneRoute: Routes.LiveTranslateHandsFreeOutput,
    doneRouteParams: { ...conversation, autoStartHandsFree: false },
    doneTab: Tabs.LiveTranslate,
  });
}
