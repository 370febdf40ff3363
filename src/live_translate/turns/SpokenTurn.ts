import type { Culture } from "#/services/records";
import type { BreakOff } from "../microphone/SpeechInput";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { PhraseLabel } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";

export interface VerifiedTranslation {
  source: PhraseLabel;
  /** With only the variant for the patient's gender. */
  target: PhraseLabel;
}

/** Empty while the translation is loading. */
interface TurnTranslation {
  /** The matching verified phrase, which is shown instead of a machine translation. */
  verified?: VerifiedTranslation;
  machine?: MachineTranslationResult;
  hasFailed?: boolean;
}

/** One turn: the text of one side, and its translation for the other. */
export interface SpokenTurn {
  id: number;
  /** The submitted text, which is translated, or the text that the input field starts with. */
  text: string;
  /** The text in the input field, until it is submitted. */
  draft?: string;
  /** Why the draft may be incomplete. */
  brokenOff?: BreakOff;
  speaker: LiveTranslateRole;
  /** The id of the phrase that the turn answers. */
  questionId?: number;
  /** The languages and the patient's gender of the translation. When they change, the turn is translated again. */
  languages?: { source: Culture; target: Culture; gender?: string };
  /** Undefined until the turn is submitted. */
  translation?: TurnTranslation;
  isHeard: boolean;
  isLogged: boolean;
}

export type NewTurn = Pick<SpokenTurn, "id" | "speaker"> &
  Partial<Pick<SpokenTurn, "text" | "questionId">>;
