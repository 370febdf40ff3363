import { useNavigation, useRoute } from "@react-navigation/native";
import { useLayoutEffect } from "react";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { NotHereYetPicture } from "#/design/pictures/NotHereYetPicture";
import { MessageScreen } from "./MessageScreen";
import type { AppNavigation } from "#/routes/params";
import { leaveScreen } from "#/routes/leaveScreen";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { useOwnText } from "#/texts/ownTexts";

const firstOfTabs: readonly string[] = [Routes.Dashboard, Routes.Search, Routes.LiveTranslate];

/** Stands for every screen whose room isn't built yet. */
export function NotHereYet() {
  const navigation = useNavigation<AppNavigation>();
  const { name } = useRoute();
  const goBack = useAppText("accessibility_goBack");
  const isFirstOfTab = firstOfTabs.includes(name);
  // Nothing scrolls here that would bring the title in.
  useLayoutEffect(() => {
    if (!isFirstOfTab) navigation.setOptions({ alwaysShowTitle: true });
  }, [navigation, isFirstOfTab]);
  return (
    <MessageScreen
      picture={<NotHereYetPicture />}
      title={useOwnText("notHereYetTitle")}
      message={useOwnText("notHereYetMessage")}
    >
      {!isFirstOfTab && (
        <CallToActionButton text={goBack} onPress={() => leaveScreen(navigation)} />
      )}
    </MessageScreen>
  );
}
