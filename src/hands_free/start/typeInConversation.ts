import type { AppNavigation, HandsFreeRouteParams } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import type { Side } from "#/live_translate/buttons/useSides";
import { openTurn } from "#/live_translate/turns/openTurn";

/** Opens typed input for one side. The typed turn is then added to the conversation. */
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
