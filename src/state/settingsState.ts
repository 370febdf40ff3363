import type { Culture, TargetGender } from "#/services/records";
import type { SearchSurveySettings } from "./searchSurveyRule";

export const DictationColorMode = { Light: "light", Dark: "dark", Amber: "amber" } as const;
export type DictationColorMode = (typeof DictationColorMode)[keyof typeof DictationColorMode];

/** The length of the pause that ends a segment of speech in a hands-free conversation. */
export const LiveTranslateResponseSpeed = {
  Faster: "faster",
  Balanced: "balanced",
  MoreComplete: "moreComplete",
} as const;
export type LiveTranslateResponseSpeed =
  (typeof LiveTranslateResponseSpeed)[keyof typeof LiveTranslateResponseSpeed];
export const defaultLiveTranslateResponseSpeed = LiveTranslateResponseSpeed.MoreComplete;

export const LinguisticLabExecutionMode = { Online: "online", Offline: "offline" } as const;
export type LinguisticLabExecutionMode =
  (typeof LinguisticLabExecutionMode)[keyof typeof LinguisticLabExecutionMode];

export interface RecentSearch {
  type: "phrase" | "contentGroup";
  id: number;
}

export interface OpenEntityLastFetchedAt {
  appTextsByCulture: Record<Culture, string>;
  languagesByCulture: Record<Culture, string>;
}

/** The parameters of the focused route, with its name twice. */
export type CurrentRouteParams = Record<string, unknown> & { tab?: string; name?: string };

export interface SettingsState {
  activeTargetLocale?: Culture;
  targetGender?: TargetGender;
  userLocale?: Culture;
  userSelectedUserLocale?: Culture;
  openEntityLastFetchedAt?: OpenEntityLastFetchedAt;
  liveTranslateSourceLanguageCode?: Culture;
  activeTargetLiveTranslateDialect?: Culture;
  activeSourceLiveTranslateDialect?: Culture;
  termsAndConditionsAccepted: boolean;
  phraseClickCounter: number;
  searchCounter: number;
  searchQuery?: string;
  searchSurveySettings: SearchSurveySettings;
  hasRatedApp: boolean;
  consentedSensitiveWarnings: number[];
  /** The device id last registered; old records hold a boolean, which counts as not registered. */
  deviceRegistered?: string | boolean;
  soundPlaySpeed: number;
  textScaleMultiplier: number;
  dictationTextScaleMultiplier: number;
  dictationColorMode?: DictationColorMode;
  currentRouteParams?: CurrentRouteParams;
  showReplies: boolean;
  autoplayPhrases: boolean;
  autoplayTakeTurns: boolean;
  autoplayHandsFree: boolean;
  liveTranslateResponseSpeed?: LiveTranslateResponseSpeed;
  /** Older name of the countdown switch; read while the newer one was never set. */
  linguisticLabShowTimingIndicators?: boolean;
  linguisticLabExcludeNoiseFromTurnSilence?: boolean;
  linguisticLabShowAudioLoadingIndicators?: boolean;
  linguisticLabShowSpeakerLabels?: boolean;
  linguisticLabShowLatency?: boolean;
  linguisticLabShowResourceUsage?: boolean;
  linguisticLabShowRuntimeStats?: boolean;
  linguisticLabShowModelPreparation?: boolean;
  linguisticLabExecutionMode?: LinguisticLabExecutionMode;
  linguisticLabTurnSilenceTimeoutMs?: number;
  linguisticLabShowTurnSilenceCountdown?: boolean;
  handsFreeIntroPopupShown: boolean;
  recentSearches: RecentSearch[];
  hasEnteredApp: boolean;
  onboarding: {
    pitchSlidesCompleted: boolean;
    personalizationCompleted: boolean;
    functionalOnboardingCompleted: boolean;
  };
}

export const initialSettings: SettingsState = {
  activeTargetLocale: undefined,
  targetGender: undefined,
  userLocale: undefined,
  userSelectedUserLocale: undefined,
  openEntityLastFetchedAt: { appTextsByCulture: {}, languagesByCulture: {} },
  liveTranslateSourceLanguageCode: undefined,
  activeTargetLiveTranslateDialect: undefined,
  activeSourceLiveTranslateDialect: undefined,
  termsAndConditionsAccepted: false,
  phraseClickCounter: 0,
  searchCounter: 0,
  searchQuery: undefined,
  searchSurveySettings: {
    nextThresholdDate: undefined,
    searchCountsSeen: [],
    lastSubmittedSearchCount: undefined,
  },
  hasRatedApp: false,
  consentedSensitiveWarnings: [],
  deviceRegistered: undefined,
  soundPlaySpeed: 1,
  textScaleMultiplier: 1,
  dictationTextScaleMultiplier: 1,
  dictationColorMode: DictationColorMode.Light,
  currentRouteParams: undefined,
  showReplies: true,
  autoplayPhrases: true,
  autoplayTakeTurns: true,
  autoplayHandsFree: true,
  liveTranslateResponseSpeed: defaultLiveTranslateResponseSpeed,
  linguisticLabShowTimingIndicators: true,
  linguisticLabExcludeNoiseFromTurnSilence: true,
  linguisticLabShowAudioLoadingIndicators: false,
  linguisticLabShowSpeakerLabels: false,
  linguisticLabShowLatency: false,
  linguisticLabShowResourceUsage: false,
  linguisticLabShowRuntimeStats: false,
  linguisticLabShowModelPreparation: false,
  linguisticLabExecutionMode: LinguisticLabExecutionMode.Online,
  handsFreeIntroPopupShown: false,
  recentSearches: [],
  hasEnteredApp: false,
  onboarding: {
    pitchSlidesCompleted: false,
    personalizationCompleted: false,
    functionalOnboardingCompleted: false,
  },
};
