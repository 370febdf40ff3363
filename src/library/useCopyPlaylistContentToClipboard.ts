/*
 * Turns a playlist's phrases into plain text and puts it on the clipboard. The hook follows the
 * phrases and the gender in the store, the pure function builds the text at the moment of copying,
 * and a notice tells the user how it went.
 */
import type { PhrasePair } from "#/content/phrasePairs";
import { clipboard } from "#/platform/clipboard";
import type { Playlist, TargetGender } from "#/services/records";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { showNotice } from "#/texts/eventTexts";
import { usePlaylistPhrases } from "./usePlaylistPhrases";

/** Each phrase in both languages, one line for each, with an empty line after them. */
export function getPlaylistClipboardText(
  phrases: readonly PhrasePair[],
  gender: TargetGender | undefined,
): string {
  return phrases
    .map(({ sourceTranslation, targetTranslation }) => {
      const source = sourceTranslation.variants[0]?.text;
      const targets = targetTranslation?.variants;
      // Takes the variant for the gender, or the first one if none matches. A phrase that lacks a
      // text on either side is left out whole, so the lines stay in pairs.
      const target = (targets?.find(({ type }) => type === gender) ?? targets?.[0])?.text;
      return source && target ? `${source}\n${target}\n\n` : "";
    })
    .join("");
}

/**
 * One shared array, because a new `[]` on each render would make `usePlaylistPhrases` rebuild its
 * memoized list.
 */
const noLabels: number[] = [];

export function useCopyPlaylistContentToClipboard(playlist?: Playlist) {
  const phrases = usePlaylistPhrases(playlist?.labels ?? noLabels);
  const gender = useAppSelector(selectTargetGender);
  const copyPlaylistContentToClipboard = async () => {
    const text = getPlaylistClipboardText(phrases, gender);
    // With nothing to copy, the clipboard keeps its content and no notice appears.
    if (!text) return;
    try {
      await clipboard.writeText(text);
    } catch {
      // Without it, the user would paste the clipboard's former content as the playlist.
      showNotice("genericError_withTryAgain");
      return;
    }
    showNotice("playlists_copyToClipboardSucceeded");
  };
  return { copyPlaylistContentToClipboard };
}
