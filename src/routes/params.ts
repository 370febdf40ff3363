import type { NavigationProp, NavigationState } from "@react-navigation/native";
import type { StackHeaderOptions } from "#/design/headers/StackHeaderOptions";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import type { GlobalRoutes, Routes, Tabs, TabScreens } from "./routes";
import type { Id } from "#/services/records";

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

/** Where "Done" leads: a screen, and the tab that holds it. */
export interface DoneTarget {
  doneRoute?: Routes | GlobalRoutes;
  doneRouteParams?: object;
  doneTab?: Tabs;
}

/** One turn of a live translation. Its languages and texts are in the store, under its id. */
export interface LiveTranslateRouteParams extends DoneTarget {
  /** The turn's id. */
  cycleId?: number;
  inputMode?: "speech" | "text";
  /** For a turn that isn't in the store, since it was opened by an address. */
  inputLanguageCode?: string;
  inputRole?: "driver" | "responder";
  labelId?: number;
}

export interface HandsFreeRouteParams extends DoneTarget {
  /** The id of the start, or of a turn that was typed during the conversation. */
  cycleId?: number;
  recognizerMode?: HandsFreeRecognizerMode;
  autoStartHandsFree?: boolean;
  /** A translation was played, so leaving may ask for a review. */
  hasPlayedTranslationForReviewPrompt?: boolean;
}

/** The params of each route that takes some. */
interface GivenParams {
  TargetLanguageSelector: LanguageParams | undefined;
  LiveTranslateTargetLanguageSelector: LanguageParams | undefined;
  LiveTranslateSourceLanguageSelector: Pick<LanguageParams, "labOfflineSupport"> | undefined;
  /** Without one, shows the clinics of the current organization. */
  ClinicSelector: { organizationId?: Id } | undefined;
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
    clinicId?: Id;
  };
  GlobalActiveSearchOverlay: { context?: "playlistEdit"; playlistId?: number } | undefined;
  NewPhrases: { highlightId: number };
  InterpreterService: { serviceType: string; customTypeId?: Id };
  SessionLogSaved: { sessionId: string };
  /** `isTutorial` is set in the table of screens. */
  TutorialTryPlaylist: { contentGroupId: number; isTutorial?: true };
  LiveTranslate:
    | {
        selectedMode?: "takeTurns" | "handsFree";
        handsFreeRecognizerMode?: HandsFreeRecognizerMode;
      }
    | undefined;
  GlobalLiveTranslateInput: LiveTranslateRouteParams | undefined;
  GlobalLiveTranslateOutput: LiveTranslateRouteParams | undefined;
  LiveTranslateOutput: LiveTranslateRouteParams | undefined;
  LiveTranslateHandsFreeOutput: HandsFreeRouteParams | undefined;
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

type ScreenParams = Omit<RouteParams, Tabs | "GlobalTabs">;

/**
 * `useNavigation<AppNavigation>()`: every screen by name, with its params checked, and the header's options.
 * The tabs aren't among them: `openInTab` and `showTabs` lead there without stacking another set.
 */
export type AppNavigation = NavigationProp<
  ScreenParams,
  keyof ScreenParams,
  undefined,
  NavigationState,
  StackHeaderOptions
>;
