import type { AppTextKey } from "#/texts/AppTextKey";

/** What a message to the makers is about. The value travels with it. */
export const FeedbackType = {
  PHRASE_REQUEST: "PHRASE_REQUEST",
  FEATURE_REQUEST: "FEATURE_REQUEST",
  LANGUAGE_REQUEST: "LANGUAGE_REQUEST",
  TYPOS: "TYPOS",
  BUG: "BUG",
  /** Only the search survey sends this kind. */
  SEARCH_SURVEY: "SEARCH_SURVEY",
} as const;
type FeedbackType = (typeof FeedbackType)[keyof typeof FeedbackType];
export type OfferedFeedbackType = Exclude<FeedbackType, "SEARCH_SURVEY">;

/** The kinds that users choose from, in this order, with their names. */
export const issueTypeMessageKeys: Record<OfferedFeedbackType, AppTextKey> = {
  PHRASE_REQUEST: "feedbackPhraseRequest",
  FEATURE_REQUEST: "feedbackFeatureRequest",
  LANGUAGE_REQUEST: "feedbackLanguageRequest",
  TYPOS: "feedbackInaccurateTranslation",
  BUG: "feedbackBug",
};

export const isOfferedFeedbackType = (type: string | undefined): type is OfferedFeedbackType =>
  type !== undefined && Object.hasOwn(issueTypeMessageKeys, type);

/** Requests also ask for the user's workplace. */
export const asksForClinic = (type: OfferedFeedbackType): boolean => type.endsWith("_REQUEST");
