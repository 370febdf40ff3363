/**
 * Names the app's routes and says which screens each tab can show. Each table of names shares its
 * own name with a type, the union of its values, so code can write `Tabs.TabHome` and types can
 * ask for `Tabs`. `TabScreens` joins tabs and screens, and `openInTab` relies on it to reject a
 * screen that the given tab doesn't have.
 */
export const Tabs = {
  TabHome: "TabHome",
  TabSearch: "TabSearch",
  LiveTranslate: "TabLiveTranslate",
  LinguisticLab: "TabLinguisticLab",
} as const;
/**
 * Made of the values, not the keys: "TabLiveTranslate" is a tab, while "LiveTranslate" is the
 * screen inside it.
 */
export type Tabs = (typeof Tabs)[keyof typeof Tabs];

/** The routes that the root stack shows over the tabs. */
export const GlobalRoutes = {
  Tabs: "GlobalTabs",
  LiveTranslateInput: "GlobalLiveTranslateInput",
  LiveTranslateOutput: "GlobalLiveTranslateOutput",
  LiveTranslateSettings: "GlobalLiveTranslateSettings",
  LabSettings: "GlobalLabSettings",
  LabModels: "GlobalLabModels",
  ActiveSearchOverlay: "GlobalActiveSearchOverlay",
  IconPicker: "GlobalIconPicker",
  ContentGroupBranch: "GlobalContentGroupBranch",
  ContentGroupPlaylist: "GlobalContentGroupPlaylist",
  ContentGroupArea: "GlobalContentGroupArea",
} as const;
/**
 * Some screens exist here and in `Routes`. "GlobalContentGroupArea" opens over the tabs,
 * "ContentGroupArea" inside one, so the name alone decides where it appears.
 */
export type GlobalRoutes = (typeof GlobalRoutes)[keyof typeof GlobalRoutes];

/** The screens. The same name can be registered by several navigators; the innermost one shows it. */
export const Routes = {
  LandingScreen: "LandingScreen",
  Login: "Login",
  PasswordLogin: "PasswordLogin",
  OrganizationSsoLogin: "OrganizationSsoLogin",
  Register: "Register",
  ResetPassword: "ResetPassword",

  Settings: "Settings",
  ManageUsers: "ManageUsers",
  HelpCenter: "HelpCenter",
  Profile: "Profile",
  EditProfile: "EditProfile",
  VerifyEmail: "VerifyEmail",
  Dictation: "Dictation",
  DetectLanguage: "DetectLanguage",
  InterpreterServices: "InterpreterServices",
  InterpreterService: "InterpreterService",
  SessionLog: "SessionLog",
  SessionLogSaved: "SessionLogSaved",
  SessionLogArchive: "SessionLogArchive",
  SessionLoggingSettings: "SessionLoggingSettings",
  TutorialSplashScreen: "TutorialSplashScreen",
  TutorialSelectPlaylist: "TutorialSelectPlaylist",
  TutorialTryPlaylist: "TutorialTryPlaylist",

  ClinicSelector: "ClinicSelector",
  OrganizationSelector: "OrganizationSelector",
  SoundSyncSettings: "SoundSyncSettings",
  ActivePackagesSettings: "ActivePackagesSettings",
  FeedbackTypeSelector: "FeedbackTypeSelector",
  ChangePassword: "ChangePassword",
  CreatePassword: "CreatePassword",
  DeleteAccount: "DeleteAccount",
  LiveTranslateDemoRequest: "LiveTranslateDemoRequest",
  UserLanguageSelector: "UserLanguageSelector",
  TargetLanguageSelector: "TargetLanguageSelector",
  Feedback: "Feedback",
  NewPhrases: "NewPhrases",
  LiveTranslateSourceLanguageSelector: "LiveTranslateSourceLanguageSelector",

  Dashboard: "Dashboard",
  PlaylistExternal: "PlaylistExternal",
  EditPlaylist: "EditPlaylist",
  ContentGroupBranch: "ContentGroupBranch",
  ContentGroupPlaylist: "ContentGroupPlaylist",
  ContentGroupArea: "ContentGroupArea",

  Search: "Search",
  WhatsNew: "WhatsNew",
  SquareCardCarousel: "SquareCardCarousel",
  RecentlyUsed: "RecentlyUsed",
  ActiveSearch: "ActiveSearch",

  LiveTranslate: "LiveTranslate",
  LiveTranslateTargetLanguageSelector: "LiveTranslateTargetLanguageSelector",
  LiveTranslateOutput: "LiveTranslateOutput",
  LiveTranslateHandsFreeOutput: "LiveTranslateHandsFreeOutput",
} as const;
/**
 * `RouteParams` has an entry for each of these names. A new one counts as taking no params until
 * `GivenParams` lists it.
 */
export type Routes = (typeof Routes)[keyof typeof Routes];

/**
 * Plain texts that aren't compared with `Routes` here. A name missing there fails to compile in
 * `openInTab`, whose params are looked up by route name.
 */
type SettingScreens =
  | "UserLanguageSelector"
  | "ClinicSelector"
  | "OrganizationSelector"
  | "SoundSyncSettings"
  | "ActivePackagesSettings"
  | "FeedbackTypeSelector"
  | "ChangePassword"
  | "CreatePassword"
  | "DeleteAccount"
  | "LiveTranslateDemoRequest";

/** The screens of both phrase tabs: playlists, content groups, and what these open. */
type PhraseScreens =
  | "TargetLanguageSelector"
  | "Feedback"
  | "PlaylistExternal"
  | "EditPlaylist"
  | "ContentGroupBranch"
  | "ContentGroupPlaylist"
  | "ContentGroupArea";

/** The screens that each tab shows in its own stack. */
export interface TabScreens {
  /**
   * The setting screens belong to this tab alone, so `openInTab` doesn't accept them for the
   * search tab.
   */
  TabHome: "Dashboard" | SettingScreens | PhraseScreens;
  /**
   * Shares the phrase screens with the home tab under the same names, which is why opening a
   * playlist in a tab takes the tab as well as the screen.
   */
  TabSearch:
    | "Search"
    | "WhatsNew"
    | "NewPhrases"
    | "SquareCardCarousel"
    | "RecentlyUsed"
    | "ActiveSearch"
    | PhraseScreens;
  /**
   * The keys must be the values of `Tabs`, since types look them up by these; the key
   * `LiveTranslate` wouldn't be found.
   */
  TabLiveTranslate:
    | "LiveTranslate"
    | "LiveTranslateOutput"
    | "LiveTranslateHandsFreeOutput"
    | "LiveTranslateSourceLanguageSelector"
    | "LiveTranslateTargetLanguageSelector";
  /**
   * With no screens listed, `openInTab` accepts none for this tab. `showTabs` can still select it,
   * without params for a screen inside.
   */
  TabLinguisticLab: never;
}
