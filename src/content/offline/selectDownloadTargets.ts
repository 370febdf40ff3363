import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/core/store";
import { selectClinicPlaylistsRaw, selectDevicePlaylistsRaw } from "#/library/playlistsSection";
import { selectStarredContentGroupLabelIds } from "#/organization/accountSection";
import type { Culture, PhraseTranslation } from "#/services/records";
import { selectAppTexts } from "#/texts/appTextsSection";
import { selectEffectivePackageKeys } from "#/texts/packagesInForce";
import { selectTranslations } from "#/texts/translationsSection";
import { selectOnlyDownloadPlaylistSounds } from "../soundSections";
import {
  type DownloadTargetInput,
  getDownloadTargetChecksums,
  getDownloadTargetLabels,
} from "./downloadTargets";

/** Stands for the sounds of a language whose phrases haven't been fetched: none of them is here yet. */
const unknownSounds = [""];

/** What decides on the kept phrases of one language. The phrases of others change nothing. */
const createInputSelector = (languageCode: Culture) =>
  createSelector(
    [
      (state: RootState) => selectTranslations(state)[languageCode],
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
    ): DownloadTargetInput => ({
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

function createSelectors(languageCode: Culture) {
  const selectInput = createInputSelector(languageCode);
  return {
    selectLabels: createSelector([selectInput], getDownloadTargetLabels),
    selectChecksums: createSelector([selectInput], (input) =>
      input.translations[languageCode] ? getDownloadTargetChecksums(input) : unknownSounds,
    ),
  };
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
