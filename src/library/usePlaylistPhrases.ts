/*
 * Pairs the phrases of a list of labels with their texts in the user's and the target language.
 * Languages and translations come from the store, so the pairs are rebuilt when one of them
 * changes.
 */
import { useMemo } from "react";
import { buildPhrasePairs, type PhrasePair } from "#/content/phrasePairs";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectTranslations } from "#/texts/translationsSection";

const noPackages: string[] = [];
/**
 * Returned while a language is missing. Being the same array each time, it doesn't make dependent
 * memos and effects run again.
 */
const noPairs: PhrasePair[] = [];

/** A playlist's phrases in order, also those of inactive packages. */
export function usePlaylistPhrases(labelIds: readonly number[]): PhrasePair[] {
  const userCulture = useAppSelector(selectUserLanguage)?.languageCode;
  const targetCulture = useAppSelector(selectTargetLanguage)?.languageCode;
  const sources = useAppSelector((state) => selectTranslations(state)[userCulture ?? ""]);
  const targets = useAppSelector((state) => selectTranslations(state)[targetCulture ?? ""]);
  // Compares `labelIds` by identity: callers must pass the same array while the playlist is
  // unchanged, or the pairs are rebuilt on each render.
  return useMemo(
    () =>
      userCulture && targetCulture
        ? buildPhrasePairs({
            effectivePackageKeys: noPackages,
            ignorePackageVisibility: true,
            labelIds,
            sourceTranslations: sources,
            targetTranslations: targets,
          })
        : noPairs,
    [userCulture, targetCulture, labelIds, sources, targets],
  );
}
