import { selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations } from "#/texts/translationsSection";
import { foldPhrases } from "./phrasePairs";

/**
 * How many phrases somebody finds who opens a list of these: some aren't there in the user's language, or not in the
 * packages in force. People's own playlists show those of all packages.
 */
export function usePhraseCount(labelIds: readonly number[], isOwnPlaylist = false): number {
  const culture = useAppSelector(selectUserLanguage)?.languageCode;
  const phrases = useAppSelector((state) => selectTranslations(state)[culture ?? ""]);
  const packageKeys = useAppSelector(selectEffectivePackageKeys);
  const ids = [...new Set(labelIds)];
  // Until they have been fetched all of them are expected.
  if (!phrases) return ids.length;
  const shown = foldPhrases(phrases, isOwnPlaylist ? undefined : packageKeys);
  return ids.filter((id) => id in shown).length;
}
