import { getStore } from "#/state/storeHandle";
import { selectActiveCulture } from "./activeCulture";
import { fetchAppTexts } from "./appTextsSection";
import { takeIsForVisitors } from "./contentRequests";
import { CONTENT_FETCH_RETRIES as retryCount } from "./entityLoaderSaga";
import { fetchLanguages } from "./languagesSection";

/** Fetches texts and languages again after a sign-in, since the backend may have others for the account. */
export function fetchOwnTexts(isReturning: boolean): void {
  if (!takeIsForVisitors() && isReturning) return;
  const { dispatch, getState } = getStore();
  const culture = selectActiveCulture(getState());
  dispatch(fetchAppTexts({ culture, shouldSetUserLocale: true, retryCount }));
  dispatch(fetchLanguages({ culture, shouldSetTargetLanguage: true, retryCount }));
}
