import type { AppNavigation, HandsFreeRouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import type { Side } from "#/live_translate/buttons/useSides";
import { openTurn } from "#/live_translate/turns/openTurn";

/** Lets one side type what it would otherwise say. What comes of it joins the conversation. */
export function typeInConversation(
  navigation: AppNavigation,
  { role }: Side,
  conversation: HandsFreeRouteParams,
): void {
  openTurn(
    navigation,
    { speaker: role },
    {
      inputMode: "text",
      after: conversation.cycleId,
      doneRoute: Routes.LiveTranslateHandsFreeOutput,
      doneRouteParams: { ...conversation, autoStartHandsFree: false },
      doneTab: Tabs.LiveTranslate,
    },
  );
}
