import type { SearchSurveyThumb } from "#/state/sheets";

export interface PhraseListSearchSurveyItemProps {
  /** At the end of the list, where it only has a place without a footer. */
  isLastSearchSurveyItem: boolean;
  shouldRenderIfLast: boolean;
  surveySubmittedThisSearch: boolean;
  logSearchSurveyTriggeredEvent: (
    listPosition: number | "end_of_list",
    thumb: SearchSurveyThumb,
  ) => void;
  listIndex: number;
}

/** Asks between the results whether the search was good. No list holds such a row before there is a survey. */
export function PhraseListSearchSurveyItem(_props: PhraseListSearchSurveyItemProps) {
  return null;
}
