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
 * Stands for sounds that can't be named yet, because their phrases haven't been fetched: they aren't here. No sound
 * has such a name.
 */
const unknownSound = "/";

const selectAreListsAwaited = (state: RootState) =>
  selectOnlyDownloadPlaylistSounds(state) && !selectAreClinicPlaylistsKnown(state);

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
export const selectUnknownPhrases = (state: RootState, languageCode: Culture): string[] =>
  selectorsOf(languageCode).selectUnknown(state);
