import { useMemo } from "react";
import { selectTargetLanguage, selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getUnderstandLabels, selectTranslations } from "#/texts/translationsSection";

/** The phrase that asks patients whether they understood, in both languages; none unless both have it. */
export function useUnderstandPhrases() {
  const userLocale = useAppSelector(selectUserLocale);
  const targetLocale = useAppSelector(selectTargetLanguage)?.languageCode;
  const appTexts = useAppSelector((state) => state.entities.appTexts);
  const translations = useAppSelector(selectTranslations);
  return useMemo(
    () => getUnderstandLabels({ userLocale, targetLocale, appTexts, translations }),
    [userLocale, targetLocale, appTexts, translations],
  );
}
