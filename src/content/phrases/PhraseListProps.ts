import type { ComponentType, ReactElement } from "react";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import type { ContentGroup } from "#/services/records";
import type { PhraseListItem } from "../phrasePairs";
import type { PhraseListLogInfo } from "./phraseListReports";
import type { ListPhraseSearch } from "./phraseListRows";

export interface PhraseListProps {
  phrases: PhraseListItem[];
  /** The screen's in-list search is open. */
  isSearchActive?: boolean;
  /** Matches from the whole library for the text in the list's search field. */
  searchResults?: ListPhraseSearch;
  newPhraseIds?: readonly number[];
  phraseListHeaderComponent?: ReactElement | ComponentType;
  /** After the rows, except while searching. */
  footerComponent?: ReactElement | null;
  listEmptyComponent?: ReactElement | null;
  specificColorTheme?: `${ColorThemeType}`;
  extraLogInfo?: PhraseListLogInfo;
  /** A phrase of this list was opened, not one that the search found elsewhere. */
  onPhraseExpandedCallback?: (labelId: number) => void;
  /** A phrase's recording has stopped. */
  onPhraseAudioPlaybackEndedCallback?: (labelId: number) => void;
  onContentGroupPressed?: (group: ContentGroup) => void;
  isTutorial?: boolean;
  /** Phrases are being added to this playlist: those marked `addToList` become switches. */
  addToPlaylistId?: number;
}
