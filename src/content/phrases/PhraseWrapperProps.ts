import type { ViewProps } from "react-native";
import type { ColorThemeType } from "#/design/themes/colorThemes";
import type { PhraseTranslation } from "#/services/records";
import type { TranslationUse } from "./translationUse";

export interface PhraseWrapperProps {
  /** In the user's language. */
  localizedPhrase: PhraseTranslation;
  /** In the patient's language, if it has a verified translation. */
  targetPhrase?: PhraseTranslation;
  expanded: boolean;
  isNewPhrase?: boolean;
  showReplies?: boolean;
  showEvaluationInfo?: boolean;
  isTutorial?: boolean;
  specificColorTheme?: `${ColorThemeType}`;
  /** The phrase that asks patients whether they understood; stands under sensitive ones. */
  localizedUnderstandPhrase?: PhraseTranslation;
  targetUnderstandPhrase?: PhraseTranslation;
  viewProps?: ViewProps;
  onToggleExpand: (phraseId: number) => void;
  onImageSupportOpen: (phraseId: number) => void;
  /** The recording has stopped, at its end or before. */
  onPhraseStopPlaying: (phraseId: number) => void;
  onReplyStopPlaying: (replyId: number) => void;
  openPlaylistBottomSheet: (phraseId: number) => void;
  onTranslationUsed: (use: TranslationUse) => void;
  onReplyTranslationUsed: (use: TranslationUse) => void;
}
