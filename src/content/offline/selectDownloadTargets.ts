import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import {
  selectAreClinicPlaylistsKnown,
  selectClinicPlaylistsRaw,
  selectDevicePlaylistsRaw,
} from "#/library/playlistsSection";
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
  getUnknownPhrases,
} from "./downloadTargets";

/**
 * Replaces the checksums of phrases that haven't been fetched yet, so that their sounds count as missing. No sound has
 * this name.
 */
const unknownSound = "/";

const selectAreListsAwaited = (state: RootState) =>
  selectOnlyDownloadPlaylistSounds(state) && !selectAreClinicPlaylistsKnown(state);

/** Selects the state that determines one language's sounds, without the phrases of other languages. */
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
  const selectUnknown = createSelector([selectInput], getUnknownPhrases);
  return {
    selectLabels: createSelector([selectInput], getDownloadTargetLabels),
    selectUnknown,
    selectChecksums: createSelector(
      [selectInput, selectUnknown, selectAreListsAwaited],
      (input, unknown, areAwaited) => [
        ...getDownloadTargetChecksums(input),
        ...unknown,
        ...(areAwaited || !input.translations[languageCode] ? [unknownSound] : []),
      ],
    ),
  };
}

const byLanguage = new Map<Culture, ReturnType<typeof createSelectors>>();

/** Memoised for each language, since lists show many of them. */
function selectorsOf(languageCode: Culture) {
  const selectors = byLanguage.get(languageCode) ?? createSelectors(languageCode);
  byLanguage.set(languageCode, selectors);
  return selectors;
}

/** The phrases whose sounds are downloaded for an offline language. */
export const selectDownloadTargetLabels = (
  state: RootState,
  languageCode: Culture,
): PhraseTranslation[] => selectorsOf(languageCode).selectLabels(state);
export const selectDownloadTargetChecksums = (state: RootState, languageCode: Culture): string[] =>
  selectorsOf(languageCode).selectChecksums(state);
export const selectUnknownPhrases = (state: RootState, languageCode: Culture): string[] =>
  selectorsOf(languageCode).selectUnknown(state);
