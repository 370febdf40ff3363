export interface SearchSurveySettings {
  /** The survey stays hidden until then. */
  nextThresholdDate?: string;
  /** Search counts at which the survey was seen. */
  searchCountsSeen: number[];
  lastSubmittedSearchCount?: number;
}

export interface SearchSurveyConfig {
  answeredDateCooldownInMinutes: number;
  ignoredDateCooldownInMinutes: number;
  timesSeenThreshold: number;
}

export const searchSurveyConfig: SearchSurveyConfig = {
  answeredDateCooldownInMinutes: 5760,
  ignoredDateCooldownInMinutes: 2880,
  timesSeenThreshold: 10,
};

/** The survey was shown at this search count: after too many unanswered sightings it rests for a while. */
export function withIncreasedSeenCount(
  searchCount: number,
  now: Date,
  settings: SearchSurveySettings,
  config: SearchSurveyConfig = searchSurveyConfig,
): SearchSurveySettings {
  const { nextThresholdDate, searchCountsSeen } = settings;
  if (nextThresholdDate && new Date(nextThresholdDate) > now) return { ...settings };
  if (searchCountsSeen.length >= config.timesSeenThreshold) {
    const next = new Date(now.getTime() + config.ignoredDateCooldownInMinutes * 60_000);
    return {
      nextThresholdDate: next.toISOString(),
      searchCountsSeen: [],
      lastSubmittedSearchCount: undefined,
    };
  }
  if (searchCountsSeen.includes(searchCount)) return { ...settings };
  return { ...settings, searchCountsSeen: [...searchCountsSeen, searchCount] };
}
