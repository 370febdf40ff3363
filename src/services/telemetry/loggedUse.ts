export type Id = number | string;
export type Maybe<T> = T | null | undefined;

export interface LoggedContentGroup {
  id: number;
  type: string;
  starred?: boolean;
}

interface SearchInfo {
  searchQuery?: Maybe<string>;
  searchListIndex?: Maybe<Id>;
  isRecentSearch?: Maybe<boolean>;
}

/** A phrase that was opened, and where. */
export interface LoggedPhrase {
  labelId: number;
  variant: Maybe<string>;
  sourceCultureCode: Maybe<string>;
  targetCultureCode: Maybe<string>;
  contentGroup?: Maybe<LoggedContentGroup>;
  playlistId?: Maybe<Id>;
  locationInfo?: { tabName?: Maybe<string>; location?: Maybe<string> };
  searchInfo?: SearchInfo;
  evaluationInstanceId?: Maybe<number>;
}

export interface LoggedReply {
  /** Without it, the event doesn't say which answer was given. */
  isExtendedLoggingPermitted: boolean;
  evaluationInstanceId: number;
  questionLabelId: number;
  replyLabelId: number;
}

/** What in a playlist changed, and from where. */
export interface LoggedPlaylistChange {
  phraseId?: Maybe<Id>;
  contentGroupId?: Maybe<Id>;
  locationInfo?: { tabName?: Maybe<string>; activeScene?: Maybe<string> };
  searchInfo?: SearchInfo;
}

export interface LoggedSound {
  sourceCultureCode: Maybe<string>;
  targetCultureCode: Maybe<string>;
  playedSourceLanguage: boolean | string;
  verifiedPhraseLabelId: Maybe<Id>;
  source: "phrase" | "live-translate";
}
