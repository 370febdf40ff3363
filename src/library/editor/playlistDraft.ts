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

/** The longest part of `ordered` that stands in the same order in `before`: what nobody has moved. */
function findUnmoved(before: readonly number[], ordered: readonly number[]): Set<number> {
  const places = new Map(before.map((id, place) => [id, place]));
  /** For each item the longest run that ends with it. */
  const runs: number[][] = [];
  let longest: number[] = [];
  for (const [index, id] of ordered.entries()) {
    let best: number[] = [];
    for (let earlier = 0; earlier < index; earlier++) {
      const run = runs[earlier]!;
      const isBefore = places.get(ordered[earlier]!)! < places.get(id)!;
      if (isBefore && run.length > best.length) best = run;
    }
    runs.push([...best, id]);
    if (runs[index]!.length > longest.length) longest = runs[index]!;
  }
  return new Set(longest);
}

/** Moves in `now` what was moved here: each phrase follows the one that it was put behind. */
function moveAsIn(mine: readonly number[], before: readonly number[], now: readonly number[]) {
  const unmoved = findUnmoved(before, mine);
  const isThere = new Set(now);
  const isMoved = (id: number) => isThere.has(id) && !unmoved.has(id);
  const merged = now.filter((id) => !isMoved(id));
  for (const [index, id] of mine.entries()) {
    if (!isMoved(id)) continue;
    const leader = mine
      .slice(0, index)
      .filter((earlier) => isThere.has(earlier))
      .at(-1);
    merged.splice(leader === undefined ? 0 : merged.indexOf(leader) + 1, 0, id);
  }
  return merged;
}

/**
 * What is to be saved. What has been changed elsewhere since the editor opened stays: `now` is the playlist as the
 * backend has it. Phrases that the editor didn't show keep their places.
 */
export function getContentToSave(draft: PlaylistDraft, now: Content = draft.base): Content {
  const { base, labels, removedIds } = draft;
  const known = new Set([...labels, ...removedIds]);
  const there = [...new Set(now.labels)];
  const before = base.labels.filter((labelId) => labels.includes(labelId));
  const edited = moveAsIn(
    labels,
    [...new Set(before)],
    there.filter((labelId) => labels.includes(labelId)),
  );
  return {
    name: draft.name === base.name ? now.name : draft.name,
    labels: there.flatMap((labelId) => (known.has(labelId) ? edited.splice(0, 1) : [labelId])),
  };
}

/** A draft that was left lying, on the playlist as it is now. */
export function joinDraft(
  draft: PlaylistDraft,
  now: Content,
  phrases: Record<number, PhraseTranslation>,
): PlaylistDraft {
  const { name, labels } = getContentToSave(draft, now);
  const removedIds = draft.removedIds.filter((labelId) => now.labels.includes(labelId));
  const { base, labels: shown } = beginDraft({ name: now.name, labels }, phrases);
  return { ...draft, base: { ...base, labels: now.labels }, name, labels: shown, removedIds };
}
