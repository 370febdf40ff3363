import { createAction, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Culture, Language } from "#/services/records";
import { getSearchSurveyFunctions } from "./searchSurveyRule";
import {
  defaultLiveTranslateResponseSpeed,
  DictationColorMode,
  initialSettings,
  LinguisticLabExecutionMode,
  LiveTranslateResponseSpeed,
  type OpenEntityLastFetchedAt,
  type RecentSearch,
  type SettingsState,
} from "./settingsState";

/** Bounds of the pause that ends a spoken turn in the lab. */
export const DEFAULT_TURN_SILENCE_TIMEOUT_MS = 4000;
export const MIN_TURN_SILENCE_TIMEOUT_MS = 200;
export const MAX_TURN_SILENCE_TIMEOUT_MS = 10000;

const RECENT_SEARCHES_KEPT = 10;

/** An action's handler that stores the payload in one field. */
function store<Field extends keyof SettingsState>(field: Field) {
  return (state: SettingsState, { payload }: PayloadAction<SettingsState[Field]>) => {
    state[field] = payload;
  };
}

function completeOnboarding(step: keyof SettingsState["onboarding"]) {
  return (state: SettingsState, { payload }: PayloadAction<boolean>) => {
    state.onboarding[step] = payload;
  };
}

const nextColorMode: Record<string, DictationColorMode> = {
  light: "dark",
  dark: "amber",
  amber: "light",
};

// Actions of the content sections, which this lower floor can't import.
const appTextsStored = createAction<{ culture: Culture }>("appTexts/setAppTexts");
const languagesStored = createAction<{ culture: Culture; languages: Language[] }>(
  "languages/setLanguages",
);

function stampFetch(state: SettingsState, kind: keyof OpenEntityLastFetchedAt, culture: Culture) {
  state.openEntityLastFetchedAt ??= { appTextsByCulture: {}, languagesByCulture: {} };
  state.openEntityLastFetchedAt[kind] ??= {};
  state.openEntityLastFetchedAt[kind][culture] = new Date().toISOString();
}

const settingsSection = createSlice({
  name: "settings",
  initialState: initialSettings,
  reducers: {
    setUserLocale(
      state,
      { payload }: PayloadAction<{ newCulture: Culture; previousCulture?: Culture }>,
    ) {
      state.userLocale = payload.newCulture;
      state.liveTranslateSourceLanguageCode = payload.newCulture;
    },
    setUserSelectedUserLocale: store("userSelectedUserLocale"),
    setActiveTargetLocale: store("activeTargetLocale"),
    setTargetGender: store("targetGender"),
    setLiveTranslateSourceLanguageCode: store("liveTranslateSourceLanguageCode"),
    setActiveTargetLiveTranslateDialect: store("activeTargetLiveTranslateDialect"),
    setActiveSourceLiveTranslateDialect: store("activeSourceLiveTranslateDialect"),
    setHasEnteredApp(state) {
      state.hasEnteredApp = true;
    },
    setPhraseClickCount: store("phraseClickCounter"),
    setSearchCount: store("searchCounter"),
    setSearchQuery: store("searchQuery"),
    setSearchSurveySettings: store("searchSurveySettings"),
    searchSurveySeen(state) {
      const current = state.searchSurveySettings;
      const next = getSearchSurveyFunctions().withIncreasedSeenCount(
        state.searchCounter,
        new Date(),
        current,
      );
      const isSame =
        next.nextThresholdDate === current.nextThresholdDate &&
        next.lastSubmittedSearchCount === current.lastSubmittedSearchCount &&
        next.searchCountsSeen.join() === current.searchCountsSeen.join();
      if (!isSame) state.searchSurveySettings = next;
    },
    setTermsAndConditionsAccepted(state) {
      state.termsAndConditionsAccepted = true;
    },
    setHasRatedApp: store("hasRatedApp"),
    addConsentedSensitiveWarning(state, { payload }: PayloadAction<number>) {
      state.consentedSensitiveWarnings.push(payload);
    },
    clearConsentSensitiveWarnings(state) {
      state.consentedSensitiveWarnings = [];
    },
    setPitchSlidesCompleted: completeOnboarding("pitchSlidesCompleted"),
    setPersonalizationCompleted: completeOnboarding("personalizationCompleted"),
    setFunctionalOnboardingCompleted: completeOnboarding("functionalOnboardingCompleted"),
    setDeviceRegistered: store("deviceRegistered"),
    setSoundPlaySpeed: store("soundPlaySpeed"),
    setTextScaleMultiplier: store("textScaleMultiplier"),
    setDictationTextScaleMultiplier: store("dictationTextScaleMultiplier"),
    cycleDictationColorMode(state) {
      state.dictationColorMode =
        nextColorMode[state.dictationColorMode ?? DictationColorMode.Light];
    },
    setAutoplayPhrases: store("autoplayPhrases"),
    setAutoplayTakeTurns: store("autoplayTakeTurns"),
    setAutoplayHandsFree: store("autoplayHandsFree"),
    setShowReplies: store("showReplies"),
    setLiveTranslateResponseSpeed: store("liveTranslateResponseSpeed"),
    setHandsFreeIntroPopupShown: store("handsFreeIntroPopupShown"),
    setCurrentRouteParams: store("currentRouteParams"),
    addRecentSearch(state, { payload }: PayloadAction<RecentSearch>) {
      const others = (state.recentSearches ?? []).filter(
        ({ type, id }) => type !== payload.type || id !== payload.id,
      );
      state.recentSearches = [payload, ...others.slice(0, RECENT_SEARCHES_KEPT - 1)];
    },
    clearRecentSearches(state) {
      state.recentSearches = [];
    },
    setLinguisticLabTurnSilenceTimeoutMs: store("linguisticLabTurnSilenceTimeoutMs"),
    setLinguisticLabExecutionMode: store("linguisticLabExecutionMode"),
    setLinguisticLabExcludeNoiseFromTurnSilence: store("linguisticLabExcludeNoiseFromTurnSilence"),
    setLinguisticLabShowTurnSilenceCountdown: store("linguisticLabShowTurnSilenceCountdown"),
    setLinguisticLabShowAudioLoadingIndicators: store("linguisticLabShowAudioLoadingIndicators"),
    setLinguisticLabShowLatency: store("linguisticLabShowLatency"),
    setLinguisticLabShowSpeakerLabels: store("linguisticLabShowSpeakerLabels"),
    setLinguisticLabShowModelPreparation: store("linguisticLabShowModelPreparation"),
    setLinguisticLabShowRuntimeStats: store("linguisticLabShowRuntimeStats"),
    setLinguisticLabShowResourceUsage: store("linguisticLabShowResourceUsage"),
  },
  extraReducers: (builder) => {
    builder
      .addCase(appTextsStored, (state, { payload }) =>
        stampFetch(state, "appTextsByCulture", payload.culture),
      )
      .addCase(languagesStored, (state, { payload }) =>
        stampFetch(state, "languagesByCulture", payload.culture),
      );
  },
});

export const {
  setUserLocale,
  setUserSelectedUserLocale,
  setActiveTargetLocale,
  setTargetGender,
  setLiveTranslateSourceLanguageCode,
  setActiveTargetLiveTranslateDialect,
  setActiveSourceLiveTranslateDialect,
  setHasEnteredApp,
  setPhraseClickCount,
  setSearchCount,
  setSearchQuery,
  setSearchSurveySettings,
  searchSurveySeen,
  setTermsAndConditionsAccepted,
  setHasRatedApp,
  addConsentedSensitiveWarning,
  clearConsentSensitiveWarnings,
  setPitchSlidesCompleted,
  setPersonalizationCompleted,
  setFunctionalOnboardingCompleted,
  setDeviceRegistered,
  setSoundPlaySpeed,
  setTextScaleMultiplier,
  setDictationTextScaleMultiplier,
  cycleDictationColorMode,
  setAutoplayPhrases,
  setAutoplayTakeTurns,
  setAutoplayHandsFree,
  setShowReplies,
  setLiveTranslateResponseSpeed,
  setHandsFreeIntroPopupShown,
  setCurrentRouteParams,
  addRecentSearch,
  clearRecentSearches,
  setLinguisticLabTurnSilenceTimeoutMs,
  setLinguisticLabExecutionMode,
  setLinguisticLabExcludeNoiseFromTurnSilence,
  setLinguisticLabShowTurnSilenceCountdown,
  setLinguisticLabShowAudioLoadingIndicators,
  setLinguisticLabShowLatency,
  setLinguisticLabShowSpeakerLabels,
  setLinguisticLabShowModelPreparation,
  setLinguisticLabShowRuntimeStats,
  setLinguisticLabShowResourceUsage,
} = settingsSection.actions;
export const settingsReducer = settingsSection.reducer;

export const selectUserLocale = (state: RootState) => state.settings.userLocale;
export const selectUserSelectedUserLocale = (state: RootState) =>
  state.settings.userSelectedUserLocale;
export const selectTargetLocale = (state: RootState) => state.settings.activeTargetLocale;
export const selectTargetGender = (state: RootState) => state.settings.targetGender;
export const selectActiveTargetLiveTranslateDialect = (state: RootState) =>
  state.settings.activeTargetLiveTranslateDialect;
export const selectActiveSourceLiveTranslateDialect = (state: RootState) =>
  state.settings.activeSourceLiveTranslateDialect;
export const selectConsentedSensitiveWarnings = (state: RootState) =>
  state.settings.consentedSensitiveWarnings;
export const selectPhraseClickCounter = (state: RootState) => state.settings.phraseClickCounter;
export const selectSearchCounter = (state: RootState) => state.settings.searchCounter;
export const selectSearchQuery = (state: RootState) => state.settings.searchQuery;
export const selectSearchSurveySettings = (state: RootState) => state.settings.searchSurveySettings;
export const selectHasRatedApp = (state: RootState) => state.settings.hasRatedApp;
export const selectPitchSlidesCompleted = (state: RootState) =>
  state.settings.onboarding.pitchSlidesCompleted;
export const selectPersonalizationCompleted = (state: RootState) =>
  state.settings.onboarding.personalizationCompleted;
export const selectFunctionalOnboardingCompleted = (state: RootState) =>
  state.settings.onboarding.functionalOnboardingCompleted;
export const selectHasEnteredApp = (state: RootState) => state.settings.hasEnteredApp;
export const selectSoundPlaySpeed = (state: RootState) => state.settings.soundPlaySpeed;
export const selectTextScaleMultiplier = (state: RootState) => state.settings.textScaleMultiplier;
export const selectDictationTextScaleMultiplier = (state: RootState) =>
  state.settings.dictationTextScaleMultiplier;
export const selectAutoplayPhrases = (state: RootState) => state.settings.autoplayPhrases;
export const selectAutoplayTakeTurns = (state: RootState) => state.settings.autoplayTakeTurns;
export const selectAutoplayHandsFree = (state: RootState) => state.settings.autoplayHandsFree;
export const selectHandsFreeIntroPopupShown = (state: RootState) =>
  state.settings.handsFreeIntroPopupShown;
export const selectShowReplies = (state: RootState) => state.settings.showReplies;
export const selectCurrentRouteParams = (state: RootState) => state.settings.currentRouteParams;
export const selectRecentSearches = (state: RootState) => state.settings.recentSearches;

/** Finds a language in the list that is written in the user's language. */
function findLanguage(state: RootState, languageCode: Culture | undefined): Language | undefined {
  return state.entities.languages[state.settings.userLocale ?? ""]?.find(
    (language) => language.languageCode === languageCode,
  );
}
export const selectUserLanguage = (state: RootState) =>
  findLanguage(state, state.settings.userLocale);
export const selectTargetLanguage = (state: RootState) =>
  findLanguage(state, state.settings.activeTargetLocale);
export const selectLiveTranslateSourceLanguage = (state: RootState) =>
  findLanguage(state, state.settings.liveTranslateSourceLanguageCode);

const neverFetched: OpenEntityLastFetchedAt = { appTextsByCulture: {}, languagesByCulture: {} };
export const selectOpenEntityLastFetchedAt = (state: RootState) =>
  state.settings.openEntityLastFetchedAt ?? neverFetched;

export const selectDictationColorMode = (state: RootState) =>
  state.settings.dictationColorMode ?? DictationColorMode.Light;

export function normalizeLiveTranslateResponseSpeed(speed: unknown): LiveTranslateResponseSpeed {
  return (
    Object.values(LiveTranslateResponseSpeed).find((known) => known === speed) ??
    defaultLiveTranslateResponseSpeed
  );
}
export const selectLiveTranslateResponseSpeed = (state: RootState) =>
  normalizeLiveTranslateResponseSpeed(state.settings.liveTranslateResponseSpeed);

export function selectLinguisticLabTurnSilenceTimeoutMs(state: RootState): number {
  const stored = state.settings.linguisticLabTurnSilenceTimeoutMs;
  const isInBounds =
    typeof stored === "number" &&
    stored >= MIN_TURN_SILENCE_TIMEOUT_MS &&
    stored <= MAX_TURN_SILENCE_TIMEOUT_MS;
  return isInBounds ? stored : DEFAULT_TURN_SILENCE_TIMEOUT_MS;
}
export const selectLinguisticLabExecutionMode = (state: RootState) =>
  state.settings.linguisticLabExecutionMode === LinguisticLabExecutionMode.Offline
    ? LinguisticLabExecutionMode.Offline
    : LinguisticLabExecutionMode.Online;
export const selectLinguisticLabShowTurnSilenceCountdown = (state: RootState) =>
  state.settings.linguisticLabShowTurnSilenceCountdown ??
  state.settings.linguisticLabShowTimingIndicators ??
  true;
export const selectLinguisticLabExcludeNoiseFromTurnSilence = (state: RootState) =>
  state.settings.linguisticLabExcludeNoiseFromTurnSilence ?? true;
export const selectLinguisticLabShowAudioLoadingIndicators = (state: RootState) =>
  state.settings.linguisticLabShowAudioLoadingIndicators ?? false;
export const selectLinguisticLabShowSpeakerLabels = (state: RootState) =>
  state.settings.linguisticLabShowSpeakerLabels ?? false;
export const selectLinguisticLabShowLatency = (state: RootState) =>
  state.settings.linguisticLabShowLatency ?? false;
export const selectLinguisticLabShowResourceUsage = (state: RootState) =>
  state.settings.linguisticLabShowResourceUsage ?? false;
export const selectLinguisticLabShowRuntimeStats = (state: RootState) =>
  state.settings.linguisticLabShowRuntimeStats ?? false;
export const selectLinguisticLabShowModelPreparation = (state: RootState) =>
  state.settings.linguisticLabShowModelPreparation ?? false;

declare module "#/state/RootState" {
  interface RootState {
    settings: ReturnType<typeof settingsReducer>;
  }
}
