import type { NavigationProp } from "@react-navigation/native";
import type { Organization } from "#/services/records";
import type { GlobalRoutes, Routes, Tabs, TabScreens } from "./routes";

interface ContentGroupParams {
  contentGroupId: number;
  /** Set while the group is browsed to add phrases to this playlist. */
  addToPlaylistId?: number;
}

interface LanguageParams {
  newLanguageId?: number;
  targetLocale?: string;
  labOfflineSupport?: boolean;
}

/** Where a live-translate cycle stands, and where it returns to. */
export interface LiveTranslateCycleParams {
  inputMode?: string;
  inputLanguage?: string;
  cycleId?: string;
  role?: "driver" | "responder";
  preferredDialect?: string;
  doneRoute?: string;
  doneRouteParams?: object;
  doneTab?: Tabs;
}

/** What callers hand to each route that takes something. */
interface GivenParams {
  TargetLanguageSelector: LanguageParams | undefined;
  LiveTranslateTargetLanguageSelector: LanguageParams | undefined;
  LiveTranslateSourceLanguageSelector: Pick<LanguageParams, "labOfflineSupport"> | undefined;
  ClinicSelector: { organization?: Organization } | undefined;
  Feedback: { selectedType?: string; sourceScene?: string } | undefined;
  PlaylistExternal: { playlistId: number };
  EditPlaylist: { playlistId: number; isClinicPlaylist?: boolean };
  ContentGroupBranch: ContentGroupParams;
  ContentGroupPlaylist: ContentGroupParams;
  ContentGroupArea: ContentGroupParams;
  GlobalContentGroupBranch: ContentGroupParams;
  GlobalContentGroupPlaylist: ContentGroupParams;
  GlobalContentGroupArea: ContentGroupParams;
  GlobalIconPicker: {
    playlistId: number;
    mode: "immediate" | "deferred";
    currentIconUrl?: string;
    clinicId?: number;
  };
  GlobalActiveSearchOverlay: { context?: "playlistEdit"; playlistId?: number } | undefined;
  NewPhrases: { highlightId: number };
  InterpreterService: { serviceType: string; customTypeId?: string };
  SessionLogSaved: { sessionId: string };
  TutorialTryPlaylist: { contentGroupId: number; isTutorial?: boolean };
  LiveTranslate:
    | { selectedMode?: "takeTurns" | "handsFree"; handsFreeRecognizerMode?: string }
    | undefined;
  GlobalLiveTranslateInput: LiveTranslateCycleParams | undefined;
  GlobalLiveTranslateOutput: LiveTranslateCycleParams | undefined;
  LiveTranslateOutput: LiveTranslateCycleParams | undefined;
  LiveTranslateHandsFreeOutput: LiveTranslateCycleParams | undefined;
  Login: { email?: string } | undefined;
  PasswordLogin: { email?: string } | undefined;
  ResetPassword: { email?: string } | undefined;
  Register: { email?: string; step?: "password" } | undefined;
  OrganizationSsoLogin: { email?: string; allowPasswordFallback?: boolean } | undefined;
}

type ParamsOf<Name> = Name extends keyof GivenParams ? GivenParams[Name] : undefined;

/** A screen to open inside a navigator, with its params. */
type Inside<Name extends string> = {
  [N in Name]: { screen: N; params?: ParamsOf<N>; initial?: boolean; pop?: boolean };
}[Name];
type TabParams = { [Name in Tabs]: Inside<TabScreens[Name]> | undefined };

export type RouteParams = {
  [Name in Routes | Exclude<GlobalRoutes, "GlobalTabs">]: ParamsOf<Name>;
} & TabParams & {
    GlobalTabs: { [Name in Tabs]: { screen: Name; params?: TabParams[Name] } }[Tabs] | undefined;
  };

/** `useNavigation<AppNavigation>()`: every route by name, with its params checked. */
export type AppNavigation = NavigationProp<RouteParams>;
