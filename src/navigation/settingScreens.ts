import { screens } from "./screens";
import type { ScreenEntry } from "./StackOfScreens";

/** The title fades in as the content scrolls. */
export const fading = { scrollOffset: 0 };

/** What the user sets opens over the tabs, and also inside the home tab. */
export const settingScreens = {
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
  FeedbackTypeSelector: {
    view: screens.FeedbackTypeSelector,
    header: "generic",
    title: "feedbackTitle",
    options: fading,
  },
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
  DeleteAccount: { view: screens.DeleteAccount, header: "generic" },
  LiveTranslateDemoRequest: { view: screens.LiveTranslateDemoRequest, header: "generic" },
} satisfies Record<string, ScreenEntry>;
