import { useMemo } from "react";
import { useAppSelector } from "#/state/storeAccess";
import type { Language } from "#/services/records";
import { isSourceLabelVisible, selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations } from "#/texts/translationsSection";
import { calculateLanguageOfflineStatus, type OfflineStatus } from "./offlineStatus";
import { selectDownloadedSounds, selectOfflineLanguages } from "./soundSections";

/** Stands for the sounds of a language whose phrases haven't been fetched: none of them is here yet. */
const unknownSounds = [""];

/** The offline status of a language, kept up to date. Every phrase in the packages in force counts. */
export function useLanguageOfflineStatus(language: Language): OfflineStatus {
  const offlineLanguages = useAppSelector(selectOfflineLanguages);
  const { downloadsByCulture } = useAppSelector(selectDownloadedSounds);
  const currentDownloadLanguage = useAppSelector((state) => state.ui.currentDownloadLanguage);
  const packageKeys = useAppSelector(selectEffectivePackageKeys);
  const phrases = useAppSelector((state) => selectTranslations(state)[language.languageCode]);
  const isKept = offlineLanguages.some(({ id }) => id === language.id);

  const targetChecksums = useMemo(() => {
    if (!isKept) return [];
    if (!phrases) return unknownSounds;
    return phrases
      .filter((phrase) => isSourceLabelVisible(phrase, packageKeys))
      .flatMap(({ variants }) => variants.map(({ soundChecksum }) => soundChecksum));
  }, [isKept, phrases, packageKeys]);
  return useMemo(
    () =>
      calculateLanguageOfflineStatus({
        language,
        offlineLanguages,
        downloadedSoundsByCulture: downloadsByCulture,
        targetChecksums,
        currentDownloadLanguage,
      }),
    [language, offlineLanguages, downloadsByCulture, targetChecksums, currentDownloadLanguage],
  );
}
