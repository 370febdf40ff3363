import type { ContentGroupListItem, PhrasePair } from "#/content/phrasePairs";
import type { ContentGroup } from "#/services/records";

type MixedSearchResultItem = PhrasePair | ContentGroupListItem;

/** Where groups stand among the phrases found, counted in the finished list. */
const slots = [2, 6, 11, 17, 21, 26, 32];

/** Phrases and groups in one list, the best of each first. */
export function buildMixedSearchResultItems(
  phrases: readonly PhrasePair[],
  contentGroups: readonly ContentGroup[],
): MixedSearchResultItem[] {
  const byName = new Map<string, ContentGroup>();
  for (const group of contentGroups)
    if (group.type !== "Branch" && !byName.has(group.displayName))
      byName.set(group.displayName, group);
  const items: MixedSearchResultItem[] = [...phrases];
  // A place behind the end is the end.
  for (const [place, contentGroup] of [...byName.values()].slice(0, slots.length).entries())
    items.splice(slots[place]!, 0, { contentGroup });
  return items;
}
