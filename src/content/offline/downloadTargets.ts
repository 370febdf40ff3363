import type { Culture, PhraseTranslation, Playlist } from "#/services/records";
import type { AppTextsState } from "#/texts/appTextsSection";
import { isSourceLabelVisible } from "#/texts/packagesInForce";
import type { TranslationsState } from "#/texts/translationsSection";
import { foldPhrases } from "../phrasePairs";
import { hasSoundName } from "../sounds/hasSoundName";

export interface DownloadTargetInput {
  languageCode: Culture;
  translations: TranslationsState;
  appTexts: AppTextsState;
  devicePlaylists: readonly Playlist[];
  clinicPlaylists: readonly Playlist[];
  starredContentGroupLabelIds?: readonly number[];
  onlyDownloadPlaylistSounds: boolean;
  effectivePackageKeys: readonly string[];
}

/** The id of the phrase "Do you understand?" is the same in all languages, but only some languages' texts contain it. */
function getUnderstandLabelIds(appTexts: AppTextsState, languageCode: Culture): number[] {
  const texts = [appTexts[languageCode], ...Object.values(appTexts)];
  const labelId = texts.map((known) => known?.["doYouUnderstand"]?.labelId).find(Boolean);
  return labelId === undefined ? [] : [labelId];
}

/** The phrases whose sounds are downloaded for an offline language. */
export function getDownloadTargetLabels({
  languageCode,
  translations,
  appTexts,
  devicePlaylists,
  clinicPlaylists,
  starredContentGroupLabelIds = [],
  onlyDownloadPlaylistSounds,
  effectivePackageKeys,
}: DownloadTargetInput): PhraseTranslation[] {
  const phrases = translations[languageCode] ?? [];
  if (!onlyDownloadPlaylistSounds)
    return phrases.filter((phrase) => isSourceLabelVisible(phrase, effectivePackageKeys));

  const visible = foldPhrases(phrases, effectivePackageKeys);
  const find = (labelIds: Iterable<number>) =>
    [...labelIds].flatMap((labelId) => visible[labelId] ?? []);
  const wanted = new Set([
    ...[...devicePlaylists, ...clinicPlaylists].flatMap(({ labels }) => labels),
    ...starredContentGroupLabelIds,
    ...getUnderstandLabelIds(appTexts, languageCode),
  ]);
  const chosen = find(wanted);
  const replies = new Set(chosen.flatMap((phrase) => phrase.replies ?? []));
  return [...chosen, ...find(replies).filter(({ id }) => !wanted.has(id))];
}

/**
 * Placeholders for listed phrases that are missing in the language's stored phrases. Either these are older than the
 * list, or the phrase has no translation: only the backend knows.
 */
export function getUnknownPhrases({
  languageCode,
  translations,
  devicePlaylists,
  clinicPlaylists,
}: DownloadTargetInput): string[] {
  const known = new Set(translations[languageCode]?.map(({ id }) => id));
  const listed = new Set([...devicePlaylists, ...clinicPlaylists].flatMap(({ labels }) => labels));
  return [...listed].filter((id) => !known.has(id)).map((id) => `phrase ${id}`);
}

/** The checksums of these phrases' sounds, without duplicates. */
export const getDownloadTargetChecksums = (input: DownloadTargetInput): string[] => [
  ...new Set(
    getDownloadTargetLabels(input).flatMap(({ variants }) =>
      variants.filter(hasSoundName).map(({ soundChecksum }) => soundChecksum),
    ),
  ),
];
