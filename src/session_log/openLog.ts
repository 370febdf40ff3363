import { getStore } from "#/state/storeHandle";
import { logTranslationToSession, type SessionLogTranslation } from "./logTranslationToSession";
import { rememberLog } from "./rememberLog";

/** Gives a function that logs late translations, unless another user or organization has taken over since. */
export function openLog(): (translation: SessionLogTranslation) => void {
  const isSameLog = rememberLog();
  return (translation) => {
    if (isSameLog()) getStore().dispatch(logTranslationToSession(translation));
  };
}
