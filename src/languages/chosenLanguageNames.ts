import type { RootState } from "#/state/RootState";
import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectTargetLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { getLanguageDisplayNames } from "./getLanguageDisplayNames";

// With its dialect, where one was chosen: "Brazilian Portuguese".

export const selectUserLanguageName = (state: RootState): string =>
  getLanguageDisplayNames(
    selectUserLanguage(state),
    selectActiveSourceLiveTranslateDialect(state),
    selectIsAllowedToUseLiveTranslate(state),
  ).name;

export const selectPatientLanguageName = (state: RootState): string =>
  getLanguageDisplayNames(
    selectTargetLanguage(state),
    selectActiveTargetLiveTranslateDialect(state),
    selectIsAllowedToUseLiveTranslate(state),
  ).name;
