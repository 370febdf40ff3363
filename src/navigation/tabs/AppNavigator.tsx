import { useState } from "react";
import { useReplaceLostLanguage } from "#/languages/useReplaceLostLanguage";
import { selectTargetLocale } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { Routes, type TabScreens } from "#/routes/routes";
import { screens } from "../screens";
import { settingScreens } from "../settingScreens";
import { StackOfScreens, type ScreenEntry } from "../StackOfScreens";
import { useDefaultTransition } from "../transitions";
import { contentScreens } from "./contentScreens";

const homeScreens: Record<TabScreens["TabHome"], ScreenEntry> = {
  Dashboard: { view: screens.Dashboard },
  TargetLanguageSelector: {
    view: screens.TargetLanguageSelector,
    header: "generic",
    title: "translateTo",
  },
  ...settingScreens,
  ...contentScreens,
  Feedback: { view: screens.Feedback, header: "generic" },
};

/** The home tab. Starts with choosing the patient's language if there is none, since all its content depends on it. */
export function AppNavigator() {
  useReplaceLostLanguage();
  const transition = useDefaultTransition();
  const [firstScreen] = useState(() =>
    selectTargetLocale(getStore().getState()) ? Routes.Dashboard : Routes.TargetLanguageSelector,
  );
  return (
    <StackOfScreens
      screens={homeScreens}
      initialRouteName={firstScreen}
      getOptions={() => transition}
    />
  );
}
