import { selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations } from "#/texts/translationsSection";
import { foldPhrases } from "./phrasePairs";

/**
 * How many of these phrases a list shows: some don't exist in the user's language, or are hidden by the packages in
 * force. The user's own playlists show those of all packages.
 */
export function usePhraseCount(labelIds: readonly number[], isOwnPlaylist = false): number {
  const culture = useAppSelector(selectUserLanguage)?.languageCode;
  const phrases = useAppSelector((state) => selectTranslations(state)[culture ?? ""]);
  const packageKeys = useAppSelector(selectEffectivePackageKeys);
  const ids = [...new Set(labelIds)];
  // Counts all until the phrases have been fetched.
  if (!phrases) return ids.length;
  const shown = foldPhrases(phrases, isOwnPlaylist ? undefined : packageKeys);
  return ids.filter((id) => id in shown).length;
}
