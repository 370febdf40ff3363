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
  /** The language has no machine translation. */
  missingLTSupport?: boolean;
  /** Decides whether the hint of an empty box mentions the microphone. */
  language?: Language;

  text?: string;
  /** Shown and played instead of the text. */
  verifiedLabel?: PhraseLabel;
  /** From 0 to 1. Below the organization's threshold the translation is withheld. */
  accuracyScore?: number;
  loading?: boolean;
  emphasizeText?: boolean;
  /** The box holds the entered text, not the translation. */
  isSourceLanguage?: boolean;
  accessibilityLabel?: string;

  emptyStateAccessory?: ReactNode;
  hidePlaceholderText?: boolean;
  emphasizePlaceholderText?: boolean;
  /** When given, the box warns about machine translation. A press explains it. */
  onMachineTranslationWarningPress?: () => void;

  isOutputScreen?: boolean;
  isInBottomSheet?: boolean;
  /** The height that `numberOfBoxes` boxes share. */
  availableHeight?: number;
  numberOfBoxes?: number;
  /** Both given: the title collapses and expands the box. */
  minimized?: boolean;
  setMinimized?: (minimized: boolean) => void;

  hideActionBar?: boolean;
  onEdit?: () => void;
  /** Also called for a press on the empty box. */
  onNewTranslation?: () => void;
  onBackTranslation?: () => void;
  onLanguagePress?: () => void;

  getSpeech?: GetBoxSpeech;
  /** Given while the text should play automatically. Each key plays once. */
  autoPlayRequestKey?: string;
  onAutoPlayConsumed?: (key: string) => void;
  onTranslationPlayed?: () => void;
  onVerifiedTranslationPlaybackFinished?: () => void;
  currentDriverLanguage?: Language;
}
