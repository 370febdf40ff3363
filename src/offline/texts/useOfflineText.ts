import { useCallback } from "react";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import {
  fillPlaceholders,
  foundAppTextMatch,
  lookUpAppText,
  type UserTexts,
} from "#/texts/appText";
import { selectAppTexts } from "#/texts/appTextsSection";
import { offlineEnglish, type OfflineTextKey } from "./offlineEnglish";

type Replacements = Record<string, string | number>;

function lookUpOfflineText(
  texts: UserTexts,
  key: OfflineTextKey,
  replacements: Replacements = {},
): string {
  const delivered = lookUpAppText(texts, key).trim();
  return fillPlaceholders(
    foundAppTextMatch(delivered) ? delivered : offlineEnglish[key],
    replacements,
  );
}

/** Gives the lookup of the lab's offline texts: delivered ones first, the built-in English ones else. */
export function useOfflineText(): (key: OfflineTextKey, replacements?: Replacements) => string {
  const appTexts = useAppSelector(selectAppTexts);
  const userLocale = useAppSelector(selectUserLocale);
  return useCallback(
    (key, replacements) => lookUpOfflineText({ appTexts, userLocale }, key, replacements),
    [appTexts, userLocale],
  );
}
