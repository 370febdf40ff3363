/*
 * Builds the table that maps root route names to a view and its header, title, options and
 * transition. Most views come from `screens`, the settings entries are spread in from
 * `settingScreens`, and the content group entries reuse those of the tabs with a push transition
 * added. The exported map is this table plus a fallback entry for `NO_MATCH`. The entries are
 * plain data except for the header buttons, which are functions that return an element when the
 * header calls them.
 */
import { atomColors } from "#/design/tokens/atomColors";
import { Routes, type GlobalRoutes } from "#/routes/routes";
import { GatedTabNavigator } from "./GatedTabNavigator";
import { NotFound } from "#/design/states/NotFound";
import { screens } from "./screens";
import { settingScreens } from "./settingScreens";
import type { ScreenEntry } from "./StackOfScreens";
import { contentScreens, onBlue } from "./tabs/contentScreens";
import { CloseTutorialButton, LeaveTutorialButton } from "./tutorialControls";
import { NO_MATCH } from "./webLinkingConfig";

/**
 * Every key of the table is optional, so a route without an entry still compiles and nothing here
 * reports a forgotten one. A name written out in the table must be in this union, but the names
 * that come in through the `settingScreens` spread don't get that check.
 */
type RootRoute = GlobalRoutes | Routes;
interface RootScreenEntry extends ScreenEntry {
  /**
   * An entry either asks for `push` or leaves the choice to the code that reads the table.
   * `GlobalLabSettings` asks for it, for example, while `Settings` doesn't.
   */
  transition?: "push";
}

/** Everything that is shown over the tabs, and the tabs themselves. */
const table: { [Name in RootRoute]?: RootScreenEntry } = {
  GlobalTabs: { view: GatedTabNavigator },
  GlobalLiveTranslateInput: { view: screens.GlobalLiveTranslateInput, header: "liveTranslate" },
  GlobalLiveTranslateOutput: {
    view: screens.GlobalLiveTranslateOutput,
    header: "liveTranslate",
    title: "liveTranslate",
  },
  GlobalLiveTranslateSettings: {
    view: screens.GlobalLiveTranslateSettings,
    header: "generic",
    title: "header_settings",
    options: { alwaysShowTitle: true },
    transition: "push",
  },
  GlobalLabSettings: {
    view: screens.GlobalLabSettings,
    header: "generic",
    title: "header_settings",
    options: { alwaysShowTitle: true },
    transition: "push",
  },
  GlobalLabModels: {
    view: screens.GlobalLabModels,
    header: "generic",
    title: "header_settings",
    transition: "push",
  },
  GlobalActiveSearchOverlay: {
    view: screens.GlobalActiveSearchOverlay,
    header: "overlay",
    options: { alwaysShowTitle: true },
  },
  GlobalIconPicker: {
    view: screens.GlobalIconPicker,
    header: "generic",
    options: { alwaysShowTitle: true },
  },
  GlobalContentGroupBranch: { ...contentScreens.ContentGroupBranch, transition: "push" },
  GlobalContentGroupPlaylist: { ...contentScreens.ContentGroupPlaylist, transition: "push" },
  GlobalContentGroupArea: { ...contentScreens.ContentGroupArea, transition: "push" },
  SessionLoggingSettings: {
    view: screens.SessionLoggingSettings,
    header: "generic",
    title: "sessionLog_settingsLink",
    transition: "push",
  },
  TutorialSplashScreen: {
    view: screens.TutorialSplashScreen,
    header: "overlay",
    options: { headerLeft: () => <CloseTutorialButton /> },
  },
  TutorialSelectPlaylist: {
    view: screens.TutorialSelectPlaylist,
    header: "generic",
    options: {
      // `from` names the route that the button sits on. It repeats the key of the entry, so change
      // both together when the entry is renamed or copied.
      headerRight: () => (
        <LeaveTutorialButton
          from={Routes.TutorialSelectPlaylist}
          color={atomColors.N90EerieBlack}
        />
      ),
    },
  },
  TutorialTryPlaylist: {
    view: screens.TutorialTryPlaylist,
    header: "generic",
    initialParams: { isTutorial: true },
    options: {
      ...onBlue,
      // Stands after the `onBlue` spread, so this button wins if `onBlue` has a `headerRight` too.
      // It is white, where the selection step above uses a dark one.
      headerRight: () => (
        <LeaveTutorialButton from={Routes.TutorialTryPlaylist} color={atomColors.N10White} />
      ),
    },
  },
  DetectLanguage: {
    view: screens.DetectLanguage,
    header: "overlay",
    title: "detectLanguage_title",
  },
  Dictation: {
    view: screens.Dictation,
    header: "overlay",
    title: "dictation_title",
  },
  Settings: {
    view: screens.Settings,
    header: "overlay",
    title: "header_settings",
  },
  ManageUsers: {
    view: screens.ManageUsers,
    header: "overlay",
    title: "userManagement_title",
  },
  HelpCenter: {
    view: screens.HelpCenter,
    header: "overlay",
    title: "helpCenter",
  },
  Feedback: {
    view: screens.Feedback,
    header: "generic",
    title: "feedbackTitle",
  },
  ...settingScreens,
  Profile: { view: screens.Profile, header: "overlay" },
  EditProfile: {
    view: screens.EditProfile,
    header: "generic",
    title: "userInfoComplement_header",
  },
  VerifyEmail: {
    view: screens.VerifyEmail,
    header: "generic",
    title: "verifyEmail",
  },
  LiveTranslateSourceLanguageSelector: {
    view: screens.LiveTranslateSourceLanguageSelector,
    header: "generic",
    title: "translateFrom",
    transition: "push",
  },
  TargetLanguageSelector: {
    view: screens.TargetLanguageSelector,
    header: "generic",
    title: "translateTo",
    transition: "push",
  },
  NewPhrases: {
    view: screens.NewPhrases,
    header: "generic",
    title: "contentHighlight_newPhrasesPageTitle",
    transition: "push",
  },
  InterpreterServices: {
    view: screens.InterpreterServices,
    header: "overlay",
    title: "interpreterService_title",
  },
  InterpreterService: {
    view: screens.InterpreterService,
    header: "generic",
    transition: "push",
  },
  SessionLog: {
    view: screens.SessionLog,
    header: "overlay",
    title: "sessionLog_title",
  },
  SessionLogSaved: {
    view: screens.SessionLogSaved,
    header: "generic",
    title: "sessionLog_savedSessionsTitle",
  },
  SessionLogArchive: {
    view: screens.SessionLogArchive,
    header: "generic",
    title: "sessionLog_savedSessionsTitle",
    transition: "push",
  },
};

/**
 * The keys are widened to `string` so that `NO_MATCH` fits beside the route names. The type
 * therefore doesn't tell which names exist: looking up a route that has no entry in `table` gives
 * undefined at run time. `NO_MATCH` is written last and would replace an entry of the same name.
 */
export const rootScreens: Record<string, RootScreenEntry> = {
  ...table,
  [NO_MATCH]: { view: NotFound, header: "overlay" },
};
