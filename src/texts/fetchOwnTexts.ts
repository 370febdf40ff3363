import { getStore } from "#/state/storeHandle";
import { selectActiveCulture } from "./activeCulture";
import { fetchAppTexts } from "./appTextsSection";
import { takeIsForVisitors } from "./contentRequests";
import { CONTENT_FETCH_RETRIES as retryCount } from "./entityLoaderSaga";
import { fetchLanguages } from "./languagesSection";

/** Texts and languages can be fitted to an account: whoever has signed in gets theirs in place of a visitor's. */
export function fetchOwnTexts(isReturning: boolean): void {
  if (!takeIsForVisitors() && isReturning) return;
  const { dispatch, getState } = getStore();
  const culture = selectActiveCulture(getState());
  dispatch(fetchAppTexts({ culture, shouldSetUserLocale: true, retryCount }));
  dispatch(fetchLanguages({ culture, shouldSetTargetLanguage: true, retryCount }));
}
