import { useCallback } from "react";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, foundAppTextMatch, lookUpAppText } from "#/texts/appText";
import { type AppTextsState, selectAppTexts } from "#/texts/appTextsSection";
import { offlineEnglish, type OfflineTextKey } from "./offlineEnglish";

type Replacements = Record<string, string | number>;

export function lookUpOfflineText(
  texts: AppTextsState,
  locale: string | undefined,
  key: OfflineTextKey,
  replacements: Replacements = {},
): string {
  const delivered = lookUpAppText(texts, locale, key);
  return fillPlaceholders(
    foundAppTextMatch(delivered) ? delivered : offlineEnglish[key],
    replacements,
  );
}

/** Gives the lookup of the lab's offline texts: delivered ones first, the built-in English ones else. */
export function useOfflineText(): (key: OfflineTextKey, replacements?: Replacements) => string {
  const texts = useAppSelector(selectAppTexts);
  const locale = useAppSelector(selectUserLocale);
  return useCallback(
    (key, replacements) => lookUpOfflineText(texts, locale, key, replacements),
    [texts, locale],
  );
}
