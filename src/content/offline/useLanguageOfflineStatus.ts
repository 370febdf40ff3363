import { createSelector } from "@reduxjs/toolkit";
import { useMemo } from "react";
import { shallowEqual } from "react-redux";
import type { RootState } from "#/state/RootState";
import type { Language } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { selectDownloadedSounds, selectOfflineLanguages } from "../soundSections";
import { calculateLanguageOfflineStatus, type OfflineStatus } from "./offlineStatus";
import { selectDownloadTargetChecksums } from "./selectDownloadTargets";

const none: string[] = [];

/** Looks at this language alone: the sounds of another one change nothing. */
function createStatusSelector(language: Language) {
  const { id, languageCode } = language;
  const selectIsKept = (state: RootState) =>
    selectOfflineLanguages(state).some((kept) => kept.id === id);
  return createSelector(
    [
      selectIsKept,
      (state: RootState) => selectDownloadedSounds(state).downloadsByCulture[languageCode],
      (state: RootState) => state.ui.currentDownloadLanguage?.id === id,
      (state: RootState) =>
        selectIsKept(state) ? selectDownloadTargetChecksums(state, languageCode) : none,
    ],
    (isKept, downloads = {}, isDownloading, targetChecksums) =>
      calculateLanguageOfflineStatus({
        language,
        offlineLanguages: isKept ? [language] : [],
        downloadedSoundsByCulture: { [languageCode]: downloads },
        targetChecksums,
        currentDownloadLanguage: isDownloading ? language : undefined,
      }),
  );
}

/** The offline status of a language, kept up to date. A view is drawn again only when the status changes. */
export function useLanguageOfflineStatus(language: Language): OfflineStatus {
  const selectStatus = useMemo(() => createStatusSelector(language), [language]);
  return useAppSelector(selectStatus, shallowEqual);
}
