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

/** An opened phrase, and the list and screen that it was opened in. */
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
  /** If false, the event doesn't contain the chosen reply. */
  isExtendedLoggingPermitted: boolean;
  evaluationInstanceId: number;
  questionLabelId: number;
  replyLabelId: number;
}

/** A change of a playlist, and the screen that it was made in. */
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
