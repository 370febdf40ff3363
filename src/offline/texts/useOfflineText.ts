/*
 * Connects the app's store to the built-in table: a component gets a lookup function bound to the
 * current backend texts and the user's locale, and is rendered again when either changes.
 */
import { useCallback } from "react";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, foundAppTextMatch, getAppText } from "#/texts/appText";
import { selectAppTexts } from "#/texts/appTextsSection";
import { offlineEnglish, type OfflineTextKey } from "./offlineEnglish";

type Replacements = Record<string, string | number>;

/** Returns a function that looks up the lab's texts: those of the backend, else the built-in English ones. */
export function useOfflineText(): (key: OfflineTextKey, replacements?: Replacements) => string {
  const appTexts = useAppSelector(selectAppTexts);
  const userLocale = useAppSelector(selectUserLocale);
  // The function keeps its identity until the texts or the locale change, so it can be listed as a
  // dependency of effects and memos without running them at each render.
  return useCallback(
    (key, replacements = {}) => {
      const delivered = getAppText(appTexts, userLocale, key).trim();
      // The fallback is decided for each key, so one screen can mix delivered texts with English
      // ones. The key's type guarantees that the table has an entry.
      const text = foundAppTextMatch(delivered) ? delivered : offlineEnglish[key];
      return fillPlaceholders(text, replacements);
    },
    [appTexts, userLocale],
  );
}
