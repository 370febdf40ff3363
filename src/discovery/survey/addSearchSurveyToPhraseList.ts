import type { PhraseListItem } from "#/content/phrasePairs";

/** One row between the results, and in a long list one more at its end. */
const FIRST_ROW = 16;
const ROWS_AFTER_WHICH_TO_ASK_AGAIN = 15;

export function addSearchSurveyToPhraseList(
  items: readonly PhraseListItem[],
  position = FIRST_ROW,
): PhraseListItem[] {
  const isLong = items.length >= position + ROWS_AFTER_WHICH_TO_ASK_AGAIN;
  return [
    ...items.slice(0, position),
    { searchSurvey: true, isLast: items.length <= position },
    ...items.slice(position),
    ...(isLong ? [{ searchSurvey: true, isLast: true } as const] : []),
  ];
}
