/** A screen's path below its parent's; "exact" ones count from the root. */
interface AddressEntry {
  path: string;
  exact?: boolean;
  initialRouteName?: string;
  screens?: AddressTable;
}
export type AddressTable = Record<string, string | AddressEntry>;

/** Matches every address that no screen has. */
export const NO_MATCH = "NoMatch";
export const GALLERY = "Gallery";

const contentScreens = {
  TargetLanguageSelector: "target-language",
  Feedback: "feedback",
  ContentGroupArea: "content-group-area",
  ContentGroupBranch: "content-group-branch",
  ContentGroupPlaylist: "content-group-playlist",
  PlaylistExternal: "playlist",
  EditPlaylist: "playlist/edit",
};

const tabs: AddressTable = {
  TabLiveTranslate: {
    path: "live-translate",
    initialRouteName: "LiveTranslate",
    screens: {
      LiveTranslate: "",
      LiveTranslateOutput: "output",
      LiveTranslateHandsFreeOutput: "hands-free-output",
      LiveTranslateSourceLanguageSelector: "source-language",
      LiveTranslateTargetLanguageSelector: "target-language",
    },
  },
  TabSearch: {
    path: "verified-phrases",
    initialRouteName: "Search",
    screens: {
      Search: "",
      SquareCardCarousel: "common-procedures",
      WhatsNew: { path: "whats-new", exact: true },
      ActiveSearch: "active",
      ...contentScreens,
    },
  },
  TabHome: {
    path: "library",
    initialRouteName: "Dashboard",
    screens: {
      Dashboard: "",
      UserLanguageSelector: "app-language",
      ClinicSelector: "clinic-selector",
      OrganizationSelector: "select-organization",
      ActivePackagesSettings: "customize-phrase-library",
      SoundSyncSettings: "sound-settings",
      ChangePassword: "change-password",
      FeedbackTypeSelector: "select-feedback-type",
      ...contentScreens,
    },
  },
};

/** The address of every screen that has one, by the navigator that shows it. */
export const webLinkingConfig: { screens: AddressTable } = {
  screens: {
    GlobalTabs: { path: "", initialRouteName: "TabHome", screens: tabs },
    InterpreterServices: "interpreter-services",
    InterpreterService: "interpreter-service",
    DetectLanguage: "detect-language",
    Dictation: "dictation",
    SessionLog: "history",
    SessionLogArchive: "history-archive",
    SessionLoggingSettings: "history-settings",
    HelpCenter: "help-center",
    Settings: "settings",
    ManageUsers: "manage-users",
    TargetLanguageSelector: "target-language",
    UserLanguageSelector: "app-language",
    ClinicSelector: "clinic-selector",
    OrganizationSelector: "select-organization",
    SoundSyncSettings: "sound-settings",
    ActivePackagesSettings: "customize-phrase-library",
    FeedbackTypeSelector: "select-feedback-type",
    Feedback: "feedback",
    Profile: "profile",
    EditProfile: "profile/edit",
    VerifyEmail: "profile/verify-email",
    ChangePassword: "change-password",
    CreatePassword: "create-password",
    DeleteAccount: "delete-account",
    GlobalLiveTranslateInput: "live-translate-input",
    GlobalLiveTranslateOutput: "live-translate-output",
    GlobalLiveTranslateSettings: "live-translate-settings",
    LiveTranslateDemoRequest: "request-more-information",
    TutorialSplashScreen: "list-tutorial",
    NewPhrases: "new-phrases",
    [GALLERY]: "gallery",
    [NO_MATCH]: "*",
  },
};
