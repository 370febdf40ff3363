import { getStore } from "#/state/storeHandle";
import { logTranslationToSession, type SessionLogTranslation } from "./logTranslationToSession";
import { rememberLog } from "./rememberLog";

/** The log of who is there now, for what takes a while after it was said. */
export function openLog(): (translation: SessionLogTranslation) => void {
  const isSameLog = rememberLog();
  return (translation) => {
    if (isSameLog()) getStore().dispatch(logTranslationToSession(translation));
  };
}
