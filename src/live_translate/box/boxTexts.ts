import type { Language } from "#/services/records";
import { selectTargetLocale } from "#/state/settingsSection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { useOwnText } from "#/texts/ownTexts";

/** What the app itself says to one side, in that side's language where there is such a text. */
export function useTextForRole(key: AppTextKey, role: LiveTranslateRole): string {
  const patientCulture = useAppSelector(selectTargetLocale);
  return useAppText(key, {
    cultureOverride: role === LiveTranslateRole.Responder ? patientCulture : undefined,
    useDefaultLanguageFallback: true,
  });
}

/** What an empty box says: where to type, and the microphone only where that hears the language. */
export function useBoxHint(
  role: LiveTranslateRole,
  language: Language | undefined,
  isUntranslatable = false,
): { text: string; culture?: string } {
  const key = isUntranslatable
    ? "liveTranslate_inputPlaceholderMissingLTSupport"
    : "liveTranslate_sourceTextInputPlaceholder";
  const hint = { text: useTextForRole(key, role), culture: useLanguageForRole(key, role) };
  // In the user's own language.
  const typeHere = { text: useOwnText("typeHere") };
  return !isUntranslatable && language?.capabilities.transcription === false ? typeHere : hint;
}

/** The language of that text where it is the patient's; few of those have texts of the app. */
export const useLanguageForRole = (key: AppTextKey, role: LiveTranslateRole): string | undefined =>
  useAppSelector((state) => {
    const culture = role === LiveTranslateRole.Responder ? selectTargetLocale(state) : undefined;
    return culture && state.entities.appTexts[culture]?.[key]?.text ? culture : undefined;
  });
