import type { Playlist, PhraseTranslation } from "#/services/records";
import type { PlaylistDraft } from "./playlistDraftsSection";

type Content = Pick<Playlist, "name" | "labels">;

/** The editor begins with what it can show: each phrase once, if it exists in the user's language. */
export function beginDraft(
  { name, labels }: Content,
  phrases: Record<number, PhraseTranslation>,
): PlaylistDraft {
  const shown = [...new Set(labels)].filter((labelId) => phrases[labelId]);
  return { base: { name, labels }, name, labels: shown, removedIds: [] };
}

/** Each removed phrase counts once, at the time when it was removed last. */
export const removeFromDraft = (draft: PlaylistDraft, labelId: number): PlaylistDraft => ({
  ...draft,
  labels: draft.labels.filter((id) => id !== labelId),
  removedIds: [...draft.removedIds.filter((id) => id !== labelId), labelId],
});

/**
 * What is to be saved. Phrases that the editor didn't show keep their places, and what has been changed
 * elsewhere since it opened stays: `now` is the playlist as the backend has it.
 */
export function getContentToSave(draft: PlaylistDraft, now: Content = draft.base): Content {
  const { base, labels, removedIds } = draft;
  const edited = [...labels];
  const known = new Set([...labels, ...removedIds]);
  const before = new Set(base.labels);
  const mine = [...before].flatMap((labelId) =>
    known.has(labelId) ? edited.splice(0, 1) : [labelId],
  );
  const there = new Set(now.labels);
  const removed = new Set(removedIds);
  return {
    name: draft.name === base.name ? now.name : draft.name,
    labels: [
      ...mine.filter((labelId) => there.has(labelId)),
      ...[...there].filter((labelId) => !before.has(labelId) && !removed.has(labelId)),
    ],
  };
}
