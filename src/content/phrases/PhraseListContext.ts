/*
 * Carries what all rows of one list share from PhraseList down to the rows, without passing it
 * through FlashList. The list provides one channel object, and rows read it with
 * usePhraseListChannel.
 */
import { createContext, use } from "react";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import type { ContentGroup } from "#/services/records";
import type { SearchSurveyThumb } from "#/state/sheets";
import type { UnderstandLabels } from "#/texts/translationsSection";
import type { OpenPhrase } from "./OpenPhrase";
import type { TranslationUse } from "./translationUse";

/** The callbacks that rows get from their list. */
export interface PhraseListEvents {
  onToggleExpand: (labelId: number) => void;
  onToggleInPlaylist: (labelId: number) => void;
  onImageSupportOpen: (labelId: number) => void;
  onPhraseStopPlaying: (labelId: number) => void;
  onReplyStopPlaying: (replyId: number) => void;
  openPlaylistBottomSheet: (labelId: number) => void;
  onTranslationUsed: (use: TranslationUse) => void;
  onReplyTranslationUsed: (use: TranslationUse) => void;
  onContentGroupPressed: (group: ContentGroup) => void;
  logSearchSurveyTriggeredEvent: (
    listPosition: number | "end_of_list",
    thumb: SearchSurveyThumb,
  ) => void;
}

/** Shared by all rows of a list. */
interface PhraseListChannel {
  /**
   * An object to watch rather than an id, so that opening another phrase doesn't by itself require
   * a new channel.
   */
  openPhrase: OpenPhrase;
  events: PhraseListEvents;
  newPhraseIds: ReadonlySet<number>;
  understandPhrases?: UnderstandLabels;
  specificColorTheme?: `${ColorThemeType}`;
  isTutorial: boolean;
  hasFooter: boolean;
  /**
   * Undefined unless phrases are being added to a playlist; rows choose their form by it.
   */
  addToPlaylistId?: number;
}

/**
 * The default is undefined so that a missing provider can be told apart from a real channel.
 */
export const PhraseListContext = createContext<PhraseListChannel | undefined>(undefined);

/**
 * Fails at once outside of a list, so callers needn't handle a missing channel.
 */
export function usePhraseListChannel(): PhraseListChannel {
  const channel = use(PhraseListContext);
  if (!channel) throw new Error("A phrase row outside of its list");
  return channel;
}
