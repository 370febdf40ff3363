import type { AppTextKey } from "#/texts/AppTextKey";

/** The types of feedback. The value is sent with the message. */
export const FeedbackType = {
  PHRASE_REQUEST: "PHRASE_REQUEST",
  FEATURE_REQUEST: "FEATURE_REQUEST",
  LANGUAGE_REQUEST: "LANGUAGE_REQUEST",
  TYPOS: "TYPOS",
  BUG: "BUG",
  /** Sent only by the search survey. */
  SEARCH_SURVEY: "SEARCH_SURVEY",
} as const;
type FeedbackType = (typeof FeedbackType)[keyof typeof FeedbackType];
export type OfferedFeedbackType = Exclude<FeedbackType, "SEARCH_SURVEY">;

/** The types that users can choose, in this order, with the keys of their names. */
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
