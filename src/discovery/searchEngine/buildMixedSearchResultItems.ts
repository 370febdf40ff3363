import type { ContentGroupListItem, PhrasePair } from "#/content/phrasePairs";
import type { ContentGroup } from "#/services/records";

type MixedSearchResultItem = PhrasePair | ContentGroupListItem;

/** The indexes of groups in the mixed list. */
const slots = [2, 6, 11, 17, 21, 26, 32];

/** Merges the found phrases and groups into one list, the best ones first. */
export function buildMixedSearchResultItems(
  phrases: readonly PhrasePair[],
  contentGroups: readonly ContentGroup[],
): MixedSearchResultItem[] {
  const byName = new Map<string, ContentGroup>();
  for (const group of contentGroups)
    if (group.type !== "Branch" && !byName.has(group.displayName))
      byName.set(group.displayName, group);
  const items: MixedSearchResultItem[] = [...phrases];
  // `splice` appends if the index is beyond the end.
  for (const [place, contentGroup] of [...byName.values()].slice(0, slots.length).entries())
    items.splice(slots[place]!, 0, { contentGroup });
  return items;
}
