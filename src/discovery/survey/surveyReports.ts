import { selectUserInfo } from "#/organization/accountSection";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import {
  selectSearchCounter,
  selectSearchQuery,
  selectSearchSurveySettings,
  selectUserLocale,
} from "#/state/settingsSection";
import type { SearchSurveyThumb } from "#/state/sheets";
import { getStore } from "#/state/storeHandle";

type SurveyStep = "SENTIMENT_CHANGED" | "PILL_SELECTED" | "PILL_DESELECTED" | "SENT" | "CANCELLED";

/** Logs a step of the survey. Ignores failures. */
export function reportSurveyStep(
  step: SurveyStep,
  sentiment: SearchSurveyThumb | undefined,
  details?: Record<string, string | string[]>,
): void {
  const state = getStore().getState();
  const base = {
    query: selectSearchQuery(state) ?? "",
    searchCount: selectSearchCounter(state),
    seenCount: selectSearchSurveySettings(state).searchCountsSeen.length,
    sentiment,
    searchSurveyVersion: "6.0.0",
  };
  try {
    amplitudeLogger.logSearchSurveyEvent(`SEARCH_SURVEY_${step}`, base, details);
  } catch (error) {
    console.warn(error);
  }
}

/** Sends the written feedback. A failure is ignored. */
export function sendSurveyText(
  message: string,
  pills: string[],
  sentiment: SearchSurveyThumb | undefined,
): void {
  const state = getStore().getState();
  void askBackend(ApiEndpoints.feedback(), readNothing, {
    method: Methods.POST,
    data: {
      message,
      label: "SEARCH_SURVEY",
      userEmail: selectUserInfo(state)?.email,
      pills,
      sentiment,
      searchCount: selectSearchCounter(state),
      searchQuery: selectSearchQuery(state),
      originalLanguage: selectUserLocale(state),
    },
  });
}
