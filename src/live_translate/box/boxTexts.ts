import type { Language } from "#/services/records";
import { selectTargetLocale } from "#/state/settingsSection";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { useOwnText } from "#/texts/ownTexts";

/** An app text for one side: for the patient in their language, if it exists there. */
export function useTextForRole(key: AppTextKey, role: LiveTranslateRole): string {
  const patientCulture = useAppSelector(selectTargetLocale);
  return useAppText(key, {
    cultureOverride: role === LiveTranslateRole.Responder ? patientCulture : undefined,
    useDefaultLanguageFallback: true,
  });
}

/** The hint in an empty box. It mentions the microphone only if the language has speech recognition. */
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

/** The language of that text, if it is the patient's. Few patient languages have app texts. */
export const useLanguageForRole = (key: AppTextKey, role: LiveTranslateRole): string | undefined =>
  useAppSelector((state) => {
    const culture = role === LiveTranslateRole.Responder ? selectTargetLocale(state) : undefined;
    return culture && state.entities.appTexts[culture]?.[key]?.text ? culture : undefined;
  });
