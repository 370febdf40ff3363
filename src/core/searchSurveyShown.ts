import type { Middleware } from "@reduxjs/toolkit";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { searchSurveySeen, selectSearchSurveySettings } from "#/state/settingsSection";
import type { RootState } from "#/state/RootState";

/** Logs that the search survey was shown, when the settings counted a new sighting. */
export const searchSurveyShown: Middleware<object, RootState> = (store) => (next) => (action) => {
  if (!searchSurveySeen.match(action)) return next(action);
  const countSeen = () => selectSearchSurveySettings(store.getState()).searchCountsSeen.length;
  const before = countSeen();
  const result = next(action);
  if (countSeen() > before) amplitudeLogger.log("SEARCH_SURVEY_SHOWN");
  return result;
};
