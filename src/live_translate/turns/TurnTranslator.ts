import { wait } from "#/platform/scheduling/wait";
import type { Language } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { TargetGender } from "#/texts/TargetGender";
import type { ExactPhraseMatch } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";
import type { SpokenTurn, VerifiedTranslation } from "./SpokenTurn";

/** A turn with the languages that are chosen now. */
export interface TurnToTranslate {
  turn: SpokenTurn;
  source: Language;
  target: Language;
  /** The patient's. */
  gender?: TargetGender;
}

interface TurnTranslatorMeans {
  findVerified(asked: TurnToTranslate): Promise<ExactPhraseMatch | undefined>;
  translate(
    asked: TurnToTranslate,
    onSent?: () => void,
  ): Promise<MachineTranslationResult | undefined>;
  /** Saves the state of the translation in the turn. */
  keep(id: SpokenTurn["id"], change: Partial<SpokenTurn>): void;
}

/** After this time a finished machine translation no longer waits for the phrase search. */
const LONGEST_SEARCH_MS = 5000;
/** After this time the turn shows a failure and a retry button. A late response still replaces that. */
const LONGEST_WAIT_MS = 10_000;

const getLanguages = ({ source, target, gender }: TurnToTranslate) => ({
  source: source.languageCode,
  target: target.languageCode,
  gender,
});

/**
 * Translates turns. The search for a verified phrase and the machine translation start together, and the phrase wins.
 * Only the latest turn gets its translation.
 */
export class TurnTranslator {
  readonly #runs = createLatestOnly();
  #underWay?: string;

  constructor(private readonly means: TurnTranslatorMeans) {}

  /** Translates a turn, unless its translation is there or loading. */
  async follow(asked: TurnToTranslate): Promise<void> {
    const { id, text, languages, translation } = asked.turn;
    const isAnswered = translation && Object.keys(translation).length > 0;
    const isSame = JSON.stringify(languages) === JSON.stringify(getLanguages(asked));
    if (isSame && (isAnswered || this.#underWay === `${id} ${text}`)) return;
    await this.translate(asked);
  }

  /** Calls `onSent` as soon as the request is sent. */
  async translate(asked: TurnToTranslate, onSent?: () => void): Promise<void> {
    const { id, text } = asked.turn;
    const isCurrent = this.#runs.begin();
    this.#underWay = `${id} ${text}`;
    const languages = getLanguages(asked);
    this.means.keep(id, { languages, translation: {}, isHeard: false, isLogged: false });
    const offering = setTimeout(() => {
      if (isCurrent()) this.means.keep(id, { translation: { hasFailed: true } });
    }, LONGEST_WAIT_MS);
    const translating = this.means.translate(asked, onSent);
    const match = await Promise.race([
      this.means.findVerified(asked),
      Promise.all([translating, wait(LONGEST_SEARCH_MS)]).then(() => undefined),
    ]);
    const verified = match && fitToPatient(match, asked.gender);
    const machine = verified ? undefined : await translating;
    clearTimeout(offering);
    if (!isCurrent()) return;
    this.#underWay = undefined;
    if (!verified && !machine) return this.means.keep(id, { translation: { hasFailed: true } });
    this.means.keep(id, { translation: verified ? { verified } : { machine } });
  }

  /** Ignores the response for a turn whose screen has closed. */
  cancel(id: SpokenTurn["id"]): void {
    if (!this.#underWay?.startsWith(`${id} `)) return;
    this.#runs.cancel();
    this.#underWay = undefined;
  }
}

/** Picks the variant for the patient's gender. Gives undefined if there is none with a text. */
function fitToPatient(
  { exactMatchedSourceLabel, exactMatchedTargetLabel }: ExactPhraseMatch,
  gender: TargetGender | undefined,
): VerifiedTranslation | undefined {
  const { variants } = exactMatchedTargetLabel;
  const variant = variants.find(({ type }) => type === gender) ?? variants[0];
  return variant?.text
    ? {
        source: exactMatchedSourceLabel,
        target: { ...exactMatchedTargetLabel, variants: [variant] },
      }
    : undefined;
}
