export interface SearchSurveySettings {
  /** The survey stays hidden until then. */
  nextThresholdDate?: string;
  /** Search counts at which the survey was seen. */
  searchCountsSeen: number[];
  lastSubmittedSearchCount?: number;
}

interface SearchSurveyConfig {
  answeredDateCooldownInMinutes: number;
  ignoredDateCooldownInMinutes: number;
  timesSeenThreshold: number;
}

const searchSurveyConfig: SearchSurveyConfig = {
  answeredDateCooldownInMinutes: 5760,
  ignoredDateCooldownInMinutes: 2880,
  timesSeenThreshold: 10,
};

const inMinutes = (now: Date, minutes: number) =>
  new Date(now.getTime() + minutes * 60_000).toISOString();

/** Decides when the search survey is shown, and how long it pauses after an answer or after being ignored. */
export function getSearchSurveyFunctions(config = searchSurveyConfig) {
  const restFor = (now: Date, minutes: number): SearchSurveySettings => ({
    nextThresholdDate: inMinutes(now, minutes),
    searchCountsSeen: [],
    lastSubmittedSearchCount: undefined,
  });
  return {
    showSurvey({ nextThresholdDate }: SearchSurveySettings, now = new Date()): boolean {
      return !nextThresholdDate || now > new Date(nextThresholdDate);
    },
    /** Counts a search whose survey was visible. */
    withIncreasedSeenCount(
      searchCount: number,
      now: Date,
      settings: SearchSurveySettings,
    ): SearchSurveySettings {
      const { nextThresholdDate, searchCountsSeen } = settings;
      if (nextThresholdDate && new Date(nextThresholdDate) > now) return { ...settings };
      if (searchCountsSeen.length >= config.timesSeenThreshold)
        return restFor(now, config.ignoredDateCooldownInMinutes);
      if (searchCountsSeen.includes(searchCount)) return { ...settings };
      return { ...settings, searchCountsSeen: [...searchCountsSeen, searchCount] };
    },
    withSurveySubmission: (now: Date, searchCount: number): SearchSurveySettings => ({
      ...restFor(now, config.answeredDateCooldownInMinutes),
      lastSubmittedSearchCount: searchCount,
    }),
    withSurveySkip: (now: Date) => restFor(now, config.answeredDateCooldownInMinutes),
  };
}
