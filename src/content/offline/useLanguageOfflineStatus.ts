import { useMemo } from "react";
import type { Language } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { selectDownloadedSounds, selectOfflineLanguages } from "../soundSections";
import { calculateLanguageOfflineStatus, type OfflineStatus } from "./offlineStatus";
import { selectDownloadTargetChecksums } from "./selectDownloadTargets";

const none: string[] = [];

/** The offline status of a language, kept up to date. */
export function useLanguageOfflineStatus(language: Language): OfflineStatus {
  const offlineLanguages = useAppSelector(selectOfflineLanguages);
  const { downloadsByCulture } = useAppSelector(selectDownloadedSounds);
  const currentDownloadLanguage = useAppSelector((state) => state.ui.currentDownloadLanguage);
  const isKept = offlineLanguages.some(({ id }) => id === language.id);
  const targetChecksums = useAppSelector((state) =>
    isKept ? selectDownloadTargetChecksums(state, language.languageCode) : none,
  );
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
