import { useAppText } from "#/texts/appText";

export interface SearchSurveyPill {
  id: number;
  /** Sent to analytics and to the backend. */
  pillKey: string;
  label: string;
}

const numbered = (pills: Omit<SearchSurveyPill, "id">[]): SearchSurveyPill[] =>
  pills.map((pill, id) => ({ id, ...pill }));

/** The reasons to choose from for each thumb. */
export function usePillData() {
  const other = { pillKey: "other", label: useAppText("feedbackOther") };
  return {
    positivePillData: numbered([
      {
        pillKey: "good_overview_of_results",
        label: useAppText("searchSurvey_goodOverviewOfResults"),
      },
      { pillKey: "fast", label: useAppText("searchSurvey_fast") },
      {
        pillKey: "understood_spelling_mistakes",
        label: useAppText("searchSurvey_understoodSpellingMistakes"),
      },
      { pillKey: "relevant_results", label: useAppText("searchSurvey_relevantResults") },
      other,
    ]),
    negativePillData: numbered([
      { pillKey: "too_slow", label: useAppText("searchSurvey_tooSlow") },
      { pillKey: "too_many_results", label: useAppText("searchSurvey_tooManyResults") },
      { pillKey: "irrelevant_results", label: useAppText("searchSurvey_irrelevantResults") },
      { pillKey: "too_few_results", label: useAppText("searchSurvey_tooFewResults") },
      { pillKey: "too_fast", label: useAppText("searchSurvey_tooFast") },
      other,
    ]),
  };
}
