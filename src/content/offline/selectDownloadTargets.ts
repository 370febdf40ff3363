import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/core/store";
import { selectClinicPlaylistsRaw, selectDevicePlaylistsRaw } from "#/library/playlistsSection";
import { selectStarredContentGroupLabelIds } from "#/organization/accountSection";
import type { Culture, PhraseTranslation } from "#/services/records";
import { selectAppTexts } from "#/texts/appTextsSection";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations } from "#/texts/translationsSection";
import { selectOnlyDownloadPlaylistSounds } from "../soundSections";
import { getDownloadTargetLabels, getSoundChecksums } from "./downloadTargets";

/** Stands for the sounds of a language whose phrases haven't been fetched: none of them is here yet. */
const unknownSounds = [""];

function createSelectors(languageCode: Culture) {
  const selectPhrases = (state: RootState) => selectTranslations(state)[languageCode];
  const selectLabels = createSelector(
    [
      selectPhrases,
      selectAppTexts,
      selectDevicePlaylistsRaw,
      selectClinicPlaylistsRaw,
      selectStarredContentGroupLabelIds,
      selectOnlyDownloadPlaylistSounds,
      selectEffectivePackageKeys,
    ],
    (
      phrases,
      appTexts,
      devicePlaylists,
      clinicPlaylists,
      starredContentGroupLabelIds,
      onlyDownloadPlaylistSounds,
      effectivePackageKeys,
    ) =>
      getDownloadTargetLabels({
        languageCode,
        translations: phrases ? { [languageCode]: phrases } : {},
        appTexts,
        devicePlaylists,
        clinicPlaylists,
        starredContentGroupLabelIds,
        onlyDownloadPlaylistSounds,
        effectivePackageKeys,
      }),
  );
  const selectChecksums = createSelector([selectPhrases, selectLabels], (phrases, labels) =>
    phrases ? getSoundChecksums(labels) : unknownSounds,
  );
  return { selectLabels, selectChecksums };
}

const byLanguage = new Map<Culture, ReturnType<typeof createSelectors>>();

/** One memory for each language, as a list shows many of them. */
function selectorsOf(languageCode: Culture) {
  const selectors = byLanguage.get(languageCode) ?? createSelectors(languageCode);
  byLanguage.set(languageCode, selectors);
  return selectors;
}

/** The phrases whose sounds are kept while the language is offline. */
export const selectDownloadTargetLabels = (
  state: RootState,
  languageCode: Culture,
): PhraseTranslation[] => selectorsOf(languageCode).selectLabels(state);
export const selectDownloadTargetChecksums = (state: RootState, languageCode: Culture): string[] =>
  selectorsOf(languageCode).selectChecksums(state);
