import { useState } from "react";
import { selectTargetLocale } from "#/core/state/settingsSection";
import { getStore } from "#/core/state/storeHandle";
import { Routes } from "#/routes/routes";
import { screens } from "../screens";
import { StackOfScreens, type ScreenTable } from "../StackOfScreens";
import { useDefaultTransition } from "../transitions";
import { contentScreens, fading } from "./contentScreens";

const homeScreens: ScreenTable = {
  Dashboard: { view: screens.Dashboard },
  TargetLanguageSelector: {
    view: screens.TargetLanguageSelector,
    header: "generic",
    title: "translateTo",
    options: fading,
  },
  UserLanguageSelector: {
    view: screens.UserLanguageSelector,
    header: "generic",
    title: "appLanguage",
    options: fading,
  },
  ClinicSelector: {
    view: screens.ClinicSelector,
    header: "generic",
    title: "header_clinicSelector",
    options: fading,
  },
  OrganizationSelector: {
    view: screens.OrganizationSelector,
    header: "generic",
    title: "header_organizationSelector",
    options: fading,
  },
  ...contentScreens,
  SoundSyncSettings: {
    view: screens.SoundSyncSettings,
    header: "generic",
    title: "aboutSoundSyncSettings",
    options: fading,
  },
  ActivePackagesSettings: {
    view: screens.ActivePackagesSettings,
    header: "generic",
    title: "settings_activePackagesTitle",
    options: fading,
  },
  Feedback: { view: screens.Feedback, header: "generic" },
  FeedbackTypeSelector: {
    view: screens.FeedbackTypeSelector,
    header: "generic",
    title: "feedbackTitle",
    options: fading,
  },
  DeleteAccount: { view: screens.DeleteAccount, header: "generic" },
  ChangePassword: {
    view: screens.ChangePassword,
    header: "generic",
    title: "portal_accountChangePassword",
    options: fading,
  },
  CreatePassword: {
    view: screens.CreatePassword,
    header: "generic",
    title: "createPassword",
    options: fading,
  },
  LiveTranslateDemoRequest: { view: screens.LiveTranslateDemoRequest, header: "generic" },
};

/** The home tab. Without a patient language nothing in it makes sense, so that is asked first. */
export function AppNavigator() {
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
