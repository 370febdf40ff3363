/*
 * Maps route names to the components that show them and decides when the code of each is loaded.
 * Most views are a `lazyScreen` around a dynamic `import()`, which lets their modules stay out of
 * the first load, while `LiveTranslateHoc` is imported statically. Views that are preloaded or
 * serve two routes are constants above the map, so that one wrapper is shared by everything that
 * refers to it. `preloadNextScreens` calls `preload` on some of these constants, and the map hands
 * out the same objects, so a screen opened later finds the load already under way.
 */
import type { ComponentType } from "react";
import { lazyScreen } from "#/design/states/lazyScreen";
import { LiveTranslateHoc } from "#/live_translate/tab/LiveTranslateHoc";
import type { GlobalRoutes, Routes } from "#/routes/routes";

/**
 * The names that `screens` must cover. Its record type requires an entry for each of them, so a
 * new route that isn't excluded here fails to compile until it has a view. `GlobalTabs` is left
 * out because `rootScreens.tsx` gives it the tab navigator directly. The template pattern drops
 * the names that begin with `GlobalContentGroup`, for example `GlobalContentGroupArea`, whose root
 * entries are built from `contentScreens`. `LinguisticPipelineScreen` is added by hand to the
 * names from the two route types.
 */
type ScreenRoute =
  | Exclude<GlobalRoutes, "GlobalTabs" | `GlobalContentGroup${string}`>
  | Exclude<Routes, SignedOutRoute>
  | "LinguisticPipelineScreen";
/** The screens of the signed-out stack in `AccountNavigator.tsx`. */
type SignedOutRoute =
  | "LandingScreen"
  | "Login"
  | "PasswordLogin"
  | "OrganizationSsoLogin"
  | "Register"
  | "ResetPassword";

/**
 * Exported by itself and not an entry of `screens`, so `ScreenRoute` needs no name for it. As in
 * the other lazy screens, `then` picks the named export out of the loaded module, so renaming that
 * export means changing this line too.
 */
export const galleryScreen = lazyScreen(() =>
  import("./AppGallery").then((room) => room.AppGallery),
);

/**
 * One wrapper for two routes: `TargetLanguageSelector` and `LiveTranslateTargetLanguageSelector`
 * both point to it in `screens`.
 */
const TargetLanguageSelector = lazyScreen(() =>
  import("#/languages/TargetLanguageSelector").then((room) => room.TargetLanguageSelector),
);
/**
 * `settingScreens` takes this view from the map and gives it the title `appLanguage`. It isn't
 * preloaded, so its code is first asked for when the screen is opened.
 */
const UserLanguageSelector = lazyScreen(() =>
  import("#/languages/UserLanguageSelector").then((room) => room.UserLanguageSelector),
);

/** The home tab's first screen. */
const DashboardScreen = lazyScreen(() =>
  import("#/library/DashboardShell").then((room) => room.DashboardShell),
);
/** The first screen of users without live translation. */
export const Search = lazyScreen(() =>
  import("#/discovery/search/Search").then((room) => room.Search),
);
/**
 * This view, the two below and `PlaylistExternal` are constants because `preloadNextScreens` needs
 * their `preload`. The values of `screens` are typed as plain `ComponentType`, which doesn't have
 * that method. Mind the spelling of the exports: it is `HoC` here but `Hoc` in the next two.
 */
const ContentGroupBranch = lazyScreen(() =>
  import("#/library/groups/ContentGroupBranch").then((room) => room.ContentGroupBranchHoC),
);
const ContentGroupPlaylist = lazyScreen(() =>
  import("#/library/groups/ContentGroupPlaylist").then((room) => room.ContentGroupPlaylistHoc),
);
const ContentGroupArea = lazyScreen(() =>
  import("#/library/groups/ContentGroupArea").then((room) => room.ContentGroupAreaHoc),
);
const PlaylistExternal = lazyScreen(() =>
  import("#/library/playlist/PlaylistHoC").then((room) => room.PlaylistHoC),
);

/**
 * Serves the one route `GlobalLiveTranslateInput`. It is a constant and not written inside the map
 * because it is preloaded.
 */
const LiveTranslateInputScreen = lazyScreen(() =>
  import("#/live_translate/input/LiveTranslateInputScreenHoc").then(
    (room) => room.LiveTranslateInputScreenHoc,
  ),
);
/**
 * Serves both `LiveTranslateOutput` and `GlobalLiveTranslateOutput`. Both keys hold the same
 * object, so one `preload` covers the two routes.
 */
const LiveTranslateOutputScreen = lazyScreen(() =>
  import("#/live_translate/output/LiveTranslateOutputScreen").then(
    (room) => room.LiveTranslateOutputScreen,
  ),
);

/**
 * Its route has another name, `LiveTranslateHandsFreeOutput`, so follow the constant when tracing
 * that route.
 */
const HandsFreeOutputMode = lazyScreen(() =>
  import("#/hands_free/screen/HandsFreeOutputMode").then((room) => room.HandsFreeOutputMode),
);

/**
 * Called once the first screen is shown. Loads the screens that most users open next, those that a conversation needs
 * at once, and those that lead to the phrases, which must also open without a network.
 */
export function preloadNextScreens() {
  // Nothing is awaited here. The function returns without waiting for the loads, and its caller
  // can't learn from it whether they succeeded. The order of the calls is the order in which the
  // loads are asked for, not the one in which they finish: conversation screens first, then the
  // dashboard, then the way to the phrases.
  LiveTranslateInputScreen.preload();
  LiveTranslateOutputScreen.preload();
  HandsFreeOutputMode.preload();
  DashboardScreen.preload();
  // A screen that must open without a network has to be in this list or in the calls above.
  // Otherwise its code is first asked for when it is opened, and by then there may be no
  // connection. To add a screen that is written inside `screens`, move it to a constant first, so
  // that its `preload` can be reached.
  for (const screen of [
    Search,
    ContentGroupBranch,
    ContentGroupPlaylist,
    ContentGroupArea,
    PlaylistExternal,
  ])
    screen.preload();
}

/**
 * The view of each route. A screen's code is loaded when it is first opened, except for the screen that most users
 * start with: it is part of the first load, with all that it imports. Headers and titles are in `rootScreens.tsx` and
 * `tabs/`.
 */
export const screens: Record<ScreenRoute, ComponentType> = {
  // Languages
  TargetLanguageSelector,
  LiveTranslateTargetLanguageSelector: TargetLanguageSelector,
  UserLanguageSelector,

  // Account
  VerifyEmail: lazyScreen(() =>
    import("#/account/email/UserEmailSetupHoc").then((room) => room.UserEmailSetupHoc),
  ),
  ChangePassword: lazyScreen(() =>
    import("#/account/password/ChangePassword").then((room) => room.ChangePassword),
  ),
  CreatePassword: lazyScreen(() =>
    import("#/account/password/CreatePassword").then((room) => room.CreatePassword),
  ),
  DeleteAccount: lazyScreen(() =>
    import("#/account/deletion/DeleteAccountHOC").then((room) => room.DeleteAccountHOC),
  ),

  // Organizations, clinics, users and interpreter services
  ClinicSelector: lazyScreen(() =>
    import("#/organization/ClinicSelector").then((room) => room.ClinicSelector),
  ),
  OrganizationSelector: lazyScreen(() =>
    import("#/organization/OrganizationSelector").then((room) => room.OrganizationSelector),
  ),
  ManageUsers: lazyScreen(() =>
    import("#/organization/users/UserManagement").then((room) => room.UserManagement),
  ),
  InterpreterServices: lazyScreen(() =>
    import("#/organization/interpreters/InterpreterServices").then(
      (room) => room.InterpreterServices,
    ),
  ),
  InterpreterService: lazyScreen(() =>
    import("#/organization/interpreters/InterpreterServiceTypeScene").then(
      (room) => room.InterpreterServiceTypeScene,
    ),
  ),

  // Phrases
  ContentGroupBranch,
  ContentGroupPlaylist,
  ContentGroupArea,

  // Library
  Dashboard: DashboardScreen,
  PlaylistExternal,
  EditPlaylist: lazyScreen(() =>
    import("#/library/editor/EditablePlaylistHoc").then((room) => room.EditablePlaylistHoc),
  ),
  GlobalIconPicker: lazyScreen(() =>
    import("#/library/icons/IconPicker").then((room) => room.IconPicker),
  ),
  TutorialSplashScreen: lazyScreen(() =>
    import("#/library/tutorial/DiscoverPlaylistSplashScreen").then(
      (room) => room.DiscoverPlaylistSplashScreen,
    ),
  ),
  TutorialSelectPlaylist: lazyScreen(() =>
    import("#/library/tutorial/SelectPlaylistTutorial").then((room) => room.SelectPlaylistTutorial),
  ),
  TutorialTryPlaylist: lazyScreen(() =>
    import("#/library/tutorial/TryYourPlaylistHoc").then((room) => room.TryYourPlaylistHoc),
  ),

  // Search and discovery
  Search,
  ActiveSearch: lazyScreen(() =>
    import("#/discovery/search/ActiveSearch").then((room) => room.ActiveSearchHoc),
  ),
  GlobalActiveSearchOverlay: lazyScreen(() =>
    import("#/discovery/search/ActiveSearchOverlay").then((room) => room.ActiveSearchOverlay),
  ),
  WhatsNew: lazyScreen(() => import("#/discovery/whatsNew/WhatsNew").then((room) => room.WhatsNew)),
  NewPhrases: lazyScreen(() =>
    import("#/discovery/newPhrases/NewPhrases").then((room) => room.NewPhrasesHoc),
  ),
  SquareCardCarousel: lazyScreen(() =>
    import("#/discovery/feed/SquareCardCarousel").then((room) => room.SquareCardCarousel),
  ),
  RecentlyUsed: lazyScreen(() =>
    import("#/discovery/recent/RecentlyUsed").then((room) => room.RecentlyUsed),
  ),

  // Live translate
  LiveTranslate: LiveTranslateHoc,
  LiveTranslateOutput: LiveTranslateOutputScreen,
  LiveTranslateHandsFreeOutput: HandsFreeOutputMode,
  LiveTranslateSourceLanguageSelector: lazyScreen(() =>
    import("#/live_translate/LiveTranslateSourceLanguageSelector").then(
      (room) => room.LiveTranslateSourceLanguageSelector,
    ),
  ),
  GlobalLiveTranslateInput: LiveTranslateInputScreen,
  GlobalLiveTranslateOutput: LiveTranslateOutputScreen,
  DetectLanguage: lazyScreen(() =>
    import("#/live_translate/detectLanguage/DetectLanguage").then((room) => room.DetectLanguage),
  ),
  Dictation: lazyScreen(() =>
    import("#/live_translate/dictation/Dictation").then((room) => room.Dictation),
  ),

  // Lab
  LinguisticPipelineScreen: lazyScreen(() =>
    import("#/lab/screen/LinguisticPipelineScreen").then((room) => room.LinguisticPipelineScreen),
  ),
  GlobalLabSettings: lazyScreen(() =>
    import("#/lab/settings/LabSettingsScreen").then((room) => room.LabSettingsScreen),
  ),
  GlobalLabModels: lazyScreen(() =>
    import("#/lab/models/ModelManagementScreen").then((room) => room.ModelManagementScreen),
  ),

  // Session log
  SessionLog: lazyScreen(() =>
    import("#/session_log/screens/SessionLogScreen").then((room) => room.SessionLogScreen),
  ),
  SessionLogSaved: lazyScreen(() =>
    import("#/session_log/screens/SavedSessionScreen").then((room) => room.SavedSessionScreen),
  ),
  SessionLogArchive: lazyScreen(() =>
    import("#/session_log/screens/SessionLogArchive").then((room) => room.SessionLogArchive),
  ),
  SessionLoggingSettings: lazyScreen(() =>
    import("#/session_log/settings/SessionLoggingSettings").then(
      (room) => room.SessionLoggingSettings,
    ),
  ),

  // Settings, help and feedback
  Settings: lazyScreen(() => import("#/settings/SettingsHoc").then((room) => room.SettingsHoc)),
  GlobalLiveTranslateSettings: lazyScreen(() =>
    import("#/settings/audio/LiveTranslateSettings").then((room) => room.LiveTranslateSettings),
  ),
  Profile: lazyScreen(() => import("#/settings/profile/Profile").then((room) => room.Profile)),
  EditProfile: lazyScreen(() =>
    import("#/settings/profile/UserInfoComplementHoc").then((room) => room.UserInfoComplementHoc),
  ),
  HelpCenter: lazyScreen(() =>
    import("#/settings/help/HelpCenter").then((room) => room.HelpCenter),
  ),
  Feedback: lazyScreen(() => import("#/settings/feedback/Feedback").then((room) => room.Feedback)),
  FeedbackTypeSelector: lazyScreen(() =>
    import("#/settings/feedback/FeedbackTypeSelector").then((room) => room.FeedbackTypeSelector),
  ),
  SoundSyncSettings: lazyScreen(() =>
    import("#/settings/offlineSounds/SoundSyncSettings").then((room) => room.SoundSyncSettings),
  ),
  ActivePackagesSettings: lazyScreen(() =>
    import("#/settings/packages/ActivePackagesSettings").then(
      (room) => room.ActivePackagesSettings,
    ),
  ),
  LiveTranslateDemoRequest: lazyScreen(() =>
    import("#/settings/help/LiveTranslateDemoRequest").then(
      (room) => room.LiveTranslateDemoRequest,
    ),
  ),
};
