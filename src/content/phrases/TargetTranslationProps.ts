import type { RefObject } from "react";
import type { TranslationPlayer } from "#/design/overlays/shownTranslation";
import type { TranslationVariant } from "#/services/records";
import type { PhraseColors } from "./phraseColors";
import type { TranslationUse } from "./translationUse";

export interface TargetTranslationProps {
  phraseId: number;
  /** The verified wording; without it a machine translates. */
  targetVariant?: TranslationVariant;
  sourceVariant?: TranslationVariant;
  /** Consent is asked before the recording is played. */
  sensitiveWarning: boolean;
  /** Never plays by itself. */
  stopAutoplay?: boolean;
  colors: PhraseColors;
  /** Gets the player of what is heard, while there is one. */
  player: RefObject<TranslationPlayer | null>;
  onPhraseStopPlaying?: (phraseId: number) => void;
  onTranslationUsed: (use: TranslationUse) => void;
  onMachineTranslatedTextChange?: (text: string | undefined) => void;
}
