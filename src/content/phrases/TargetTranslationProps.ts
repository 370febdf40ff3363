import type { RefObject } from "react";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import type { TranslationVariant } from "#/services/records";
import type { PhraseColors } from "./phraseColors";
import type { TranslationUse } from "./translationUse";

export interface TargetTranslationProps {
  phraseId: number;
  /** The verified translation. Without it the phrase is translated by a machine. */
  targetVariant?: TranslationVariant;
  sourceVariant?: TranslationVariant;
  /** Consent is asked before the recording is played. */
  sensitiveWarning: boolean;
  /** Disables automatic playback. */
  stopAutoplay?: boolean;
  colors: PhraseColors;
  /** Set to the translation's player while there is one. */
  player: RefObject<TranslationPlayer | null>;
  onPhraseStopPlaying?: (phraseId: number) => void;
  onTranslationUsed: (use: TranslationUse) => void;
  onMachineTranslatedTextChange?: (text: string | undefined) => void;
}
