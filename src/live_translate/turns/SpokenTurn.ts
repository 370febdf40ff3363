import type { Culture } from "#/services/records";
import type { BreakOff } from "../microphone/SpeechInput";
import type { LiveTranslateRole } from "#/state/LiveTranslateRole";
import type { PhraseLabel } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";

export interface VerifiedTranslation {
  source: PhraseLabel;
  /** With the one wording that fits the patient. */
  target: PhraseLabel;
}

/** While neither a result nor a failure is there, it is on its way. */
interface TurnTranslation {
  /** The phrase that people have translated, which wins. */
  verified?: VerifiedTranslation;
  machine?: MachineTranslationResult;
  hasFailed?: boolean;
}

/** What one side said or typed, and what the other one reads and hears of it. */
export interface SpokenTurn {
  id: number;
  /** What was sent on, or what it begins with. Its translation is made of it. */
  text: string;
  /** What stands in the field instead, until that is sent on. */
  draft?: string;
  /** Why the draft may lack words. */
  brokenOff?: BreakOff;
  speaker: LiveTranslateRole;
  /** The phrase that it answers. */
  questionId?: number;
  /** Between which it was translated, and for whom. Other ones call for another translation. */
  languages?: { source: Culture; target: Culture; gender?: string };
  /** None before it was sent on. */
  translation?: TurnTranslation;
  isHeard: boolean;
  isLogged: boolean;
}

export type NewTurn = Pick<SpokenTurn, "id" | "speaker"> &
  Partial<Pick<SpokenTurn, "text" | "questionId">>;
