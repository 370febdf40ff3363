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

/** Where to type, and the microphone only where that hears the language. */
export function useTypingHint(role: LiveTranslateRole, language: Language | undefined): string {
  const hint = useTextForRole("liveTranslate_sourceTextInputPlaceholder", role);
  const typeHere = useOwnText("typeHere");
  return language?.capabilities.transcription === false ? typeHere : hint;
}

/** The language of that text where it is the patient's; few of those have texts of the app. */
export const useLanguageForRole = (key: AppTextKey, role: LiveTranslateRole): string | undefined =>
  useAppSelector((state) => {
    const culture = role === LiveTranslateRole.Responder ? selectTargetLocale(state) : undefined;
    return culture && state.entities.appTexts[culture]?.[key]?.text ? culture : undefined;
  });
