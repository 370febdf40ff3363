/*
 * Gathers role, language, dialect and display names for both sides of a conversation from the
 * settings in the store. The values are selected one by one, and the two sides are put together
 * anew on each render, so they don't suit a dependency list. The display names are asked for even
 * when a side has no language.
 */
import { getLanguageDisplayNames } from "#/languages/getLanguageDisplayNames";
import type { Culture, Language } from "#/services/records";
import {
  selectActiveSourceLiveTranslateDialect,
  selectActiveTargetLiveTranslateDialect,
  selectLiveTranslateSourceLanguage,
  selectTargetLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppSelector } from "#/state/storeAccess";

/** The member of staff or the patient, with their language. */
export interface Side {
  role: LiveTranslateRole;
  /**
   * Undefined while the settings give no language for this side. The microphone button then opens
   * the language picker instead of recording.
   */
  language?: Language;
  dialect?: Culture;
  name: string;
  nativeName: string;
}

/** Both sides of a conversation. In a reply to a phrase the staff's language is the app's. */
export function useSides(isReply = false): { driver: Side; responder: Side } {
  const driver = useAppSelector(isReply ? selectUserLanguage : selectLiveTranslateSourceLanguage);
  const driverDialect = useAppSelector(selectActiveSourceLiveTranslateDialect);
  const responder = useAppSelector(selectTargetLanguage);
  const responderDialect = useAppSelector(selectActiveTargetLiveTranslateDialect);
  return {
    driver: {
      role: LiveTranslateRole.Driver,
      language: driver,
      dialect: driverDialect,
      ...getLanguageDisplayNames(driver, driverDialect),
    },
    responder: {
      role: LiveTranslateRole.Responder,
      language: responder,
      dialect: responderDialect,
      ...getLanguageDisplayNames(responder, responderDialect),
    },
  };
}
