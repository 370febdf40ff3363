import type { ReactNode } from "react";
import type { Culture, Language } from "#/services/records";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { GetBoxSpeech } from "../output/useBoxSpeech";
import type { PhraseLabel } from "../translation/fetchExactPhraseMatch";

export interface LiveTranslateOutputBoxProps {
  languageName?: string;
  nativeLanguageName?: string;
  role: LiveTranslateRole;
  /** Culture of the text. */
  languageCode?: Culture;
  /** No machine translates the language. */
  missingLTSupport?: boolean;
  /** While the box is empty: what can be done in it. */
  language?: Language;

  text?: string;
  /** Shown and played in place of the text. */
  verifiedLabel?: PhraseLabel;
  /** From 0 to 1. Below what the organization asks for, the translation is withheld. */
  accuracyScore?: number;
  loading?: boolean;
  emphasizeText?: boolean;
  /** It holds what was said, not the translation. */
  isSourceLanguage?: boolean;
  accessibilityLabel?: string;

  emptyStateAccessory?: ReactNode;
  hidePlaceholderText?: boolean;
  emphasizePlaceholderText?: boolean;
  /** Warns that machines make mistakes, and says more at a press. */
  onMachineTranslationWarningPress?: () => void;

  isOutputScreen?: boolean;
  isInBottomSheet?: boolean;
  /** Room that this many boxes share. */
  availableHeight?: number;
  numberOfBoxes?: number;
  /** Both given: the title opens and closes the box. */
  minimized?: boolean;
  setMinimized?: (minimized: boolean) => void;

  hideActionBar?: boolean;
  onEdit?: () => void;
  /** Also at a press on the empty box. */
  onNewTranslation?: () => void;
  onBackTranslation?: () => void;
  onLanguagePress?: () => void;

  getSpeech?: GetBoxSpeech;
  /** Given while the text is to be heard unasked; each key is played once. */
  autoPlayRequestKey?: string;
  onAutoPlayConsumed?: (key: string) => void;
  onTranslationPlayed?: () => void;
  onVerifiedTranslationPlaybackFinished?: () => void;
  currentDriverLanguage?: Language;
}
