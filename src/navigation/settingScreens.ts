import { screens } from "./screens";
import type { ScreenEntry } from "./StackOfScreens";

/** The settings screens, which open over the tabs and also inside the home tab. */
export const settingScreens = {
  UserLanguageSelector: {
    view: screens.UserLanguageSelector,
    header: "generic",
    title: "appLanguage",
  },
  ClinicSelector: {
    view: screens.ClinicSelector,
    header: "generic",
    title: "header_clinicSelector",
  },
  OrganizationSelector: {
    view: screens.OrganizationSelector,
    header: "generic",
    title: "header_organizationSelector",
  },
  SoundSyncSettings: {
    view: screens.SoundSyncSettings,
    header: "generic",
    title: "aboutSoundSyncSettings",
  },
  ActivePackagesSettings: {
    view: screens.ActivePackagesSettings,
    header: "generic",
    title: "settings_activePackagesTitle",
  },
  FeedbackTypeSelector: {
    view: screens.FeedbackTypeSelector,
    header: "generic",
    title: "feedbackTitle",
  },
  ChangePassword: {
    view: screens.ChangePassword,
    header: "generic",
    title: "portal_accountChangePassword",
  },
  CreatePassword: {
    view: screens.CreatePassword,
    header: "generic",
    title: "createPassword",
  },
  DeleteAccount: { view: screens.DeleteAccount, header: "generic" },
  LiveTranslateDemoRequest: { view: screens.LiveTranslateDemoRequest, header: "generic" },
} satisfies Record<string, ScreenEntry>;
