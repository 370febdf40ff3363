import type { PhraseListItem, PhrasePair } from "../phrasePairs";

/** Matches from the whole library for the text in a list's search field. */
export interface ListPhraseSearch {
  phrases: PhrasePair[];
  isSearching: boolean;
  failed: boolean;
}

interface PhraseListRows {
  rows: PhraseListItem[];
  /** Phrases that the search found elsewhere: they don't belong to the list on screen. */
  outsideIds: ReadonlySet<number>;
}

export const isPhrase = (item: PhraseListItem): item is PhrasePair => "sourceTranslation" in item;

const idsOf = (items: readonly PhraseListItem[]) =>
  items.flatMap((item) => (isPhrase(item) ? [item.sourceTranslation.id] : []));
const noIds: ReadonlySet<number> = new Set();

/** The list's own phrases, followed by the matches from elsewhere under a heading. */
export function buildPhraseListRows(
  phrases: PhraseListItem[],
  search: ListPhraseSearch | undefined,
  isAddingToPlaylist: boolean,
): PhraseListRows {
  if (!search) return { rows: phrases, outsideIds: noIds };
  const own = new Set(idsOf(phrases));
  const outside = search.phrases
    .filter(({ sourceTranslation }) => !own.has(sourceTranslation.id))
    .map((pair) => (isAddingToPlaylist ? { ...pair, addToList: true as const } : pair));
  const { isSearching, failed } = search;
  const isOutsideShown = outside.length > 0 || isSearching || failed;
  return {
    rows: [
      { searchSection: { section: "current", empty: phrases.length === 0 } },
      ...phrases,
      ...(isOutsideShown
        ? [
            {
              searchSection: {
                section: "outside" as const,
                empty: outside.length === 0,
                loading: isSearching,
                failed,
              },
            },
          ]
        : []),
      ...outside,
    ],
    outsideIds: new Set(idsOf(outside)),
  };
}

export function getRowKey(item: PhraseListItem): string {
  if ("searchSection" in item) return `list_search_${item.searchSection.section}`;
  if ("searchSurvey" in item) return `phrase_list_survey_is_last_${item.isLast}`;
  if ("contentGroup" in item) return `content_group_${item.contentGroup.id}`;
  return `phrase_list_${item.sourceTranslation.id}`;
}

/** The list recycles rows of the same type while it scrolls. */
export function getRowKind(item: PhraseListItem): string {
  if ("searchSection" in item) return "heading";
  if ("searchSurvey" in item) return "survey";
  if ("contentGroup" in item) return "group";
  return "addToList" in item ? "toAdd" : "phrase";
}

export const findPhraseRow = (rows: readonly PhraseListItem[], labelId: number): number =>
  rows.findIndex((item) => isPhrase(item) && item.sourceTranslation.id === labelId);

/** A row's place among the results, the headings not counted. */
export const getSearchListIndex = (rows: readonly PhraseListItem[], index: number): number =>
  index - rows.slice(0, index).filter((item) => "searchSection" in item).length;
