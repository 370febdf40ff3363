import type { PhrasePair } from "#/content/phrasePairs";
import type { ContentGroup } from "#/services/records";
import type { SearchScores } from "./searchOnDevice";

/** A search starts after this pause, not at each letter. */
export const TYPING_PAUSE_MS = 333;

function takeBest<Item>(
  items: readonly Item[],
  getId: (item: Item) => number,
  scores: ReadonlyMap<number, number>,
  direction: 1 | -1,
): Item[] {
  return items
    .flatMap((item) => {
      const score = scores.get(getId(item));
      return score === undefined ? [] : [{ item, score }];
    })
    .sort((one, other) => direction * (one.score - other.score))
    .map(({ item }) => item);
}

/** The found phrases and groups, the best first. */
export function takeFound(
  { results, source }: SearchScores,
  phrases: readonly PhrasePair[],
  contentGroups: readonly ContentGroup[],
): { phrases: PhrasePair[]; contentGroups: ContentGroup[] } {
  const direction = source === "intelligent_search" ? -1 : 1;
  return {
    phrases: takeBest(
      phrases,
      ({ sourceTranslation }) => sourceTranslation.id,
      results.phrases,
      direction,
    ),
    contentGroups: takeBest(contentGroups, ({ id }) => id, results.contentGroups, direction),
  };
}
