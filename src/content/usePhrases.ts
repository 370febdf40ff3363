import { useMemo } from "react";
import { selectTargetLanguage, selectUserLanguage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations } from "#/texts/translationsSection";
import { buildPhrasePairs, type PhrasePair } from "./phrasePairs";

const noPairs: PhrasePair[] = [];

/**
 * The phrases of these ids in the current languages, as far as the packages in force show them;
 * without ids all. The same list is given until something in it changes, so hand in the same ids.
 */
export function usePhrases(labelIds?: readonly number[]): PhrasePair[] {
  const userCulture = useAppSelector(selectUserLanguage)?.languageCode;
  const targetCulture = useAppSelector(selectTargetLanguage)?.languageCode;
  const effectivePackageKeys = useAppSelector(selectEffectivePackageKeys);
  const sourceTranslations = useAppSelector(
    (state) => selectTranslations(state)[userCulture ?? ""],
  );
  const targetTranslations = useAppSelector(
    (state) => selectTranslations(state)[targetCulture ?? ""],
  );
  return useMemo(
    () =>
      userCulture && targetCulture
        ? buildPhrasePairs({
            effectivePackageKeys,
            labelIds,
            sourceTranslations,
            targetTranslations,
          })
        : noPairs,
    [
      userCulture,
      targetCulture,
      effectivePackageKeys,
      labelIds,
      sourceTranslations,
      targetTranslations,
    ],
  );
}
