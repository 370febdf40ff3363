import { wait } from "#/platform/scheduling/wait";
import type { Language } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import type { TargetGender } from "#/texts/TargetGender";
import type { ExactPhraseMatch } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";
import type { SpokenTurn, VerifiedTranslation } from "./SpokenTurn";

/** A turn with the languages that it goes between now. */
export interface TurnToTranslate {
  turn: SpokenTurn;
  source: Language;
  target: Language;
  /** Of the patient. */
  gender?: TargetGender;
}

interface TurnTranslatorMeans {
  findVerified(asked: TurnToTranslate): Promise<ExactPhraseMatch | undefined>;
  translate(
    asked: TurnToTranslate,
    onSent?: () => void,
  ): Promise<MachineTranslationResult | undefined>;
  /** Keeps with the turn what is known of its translation. */
  keep(id: SpokenTurn["id"], change: Partial<SpokenTurn>): void;
}

/** A finished translation doesn't wait longer for a search that hangs. */
const LONGEST_SEARCH_MS = 5000;
/** By then another try is offered. The answer still counts when it comes. */
const LONGEST_WAIT_MS = 10_000;

const getLanguages = ({ source, target, gender }: TurnToTranslate) => ({
  source: source.languageCode,
  target: target.languageCode,
  gender,
});

/**
 * Translates turns. A verified phrase wins over the machine, so both are asked at once. Only the turn begun last
 * gets its translation.
 */
export class TurnTranslator {
  readonly #runs = createLatestOnly();
  #underWay?: string;

  constructor(private readonly means: TurnTranslatorMeans) {}

  /** Does nothing for a turn that has its translation, or will have it. */
  async follow(asked: TurnToTranslate): Promise<void> {
    const { id, text, languages, translation } = asked.turn;
    const isAnswered = translation && Object.keys(translation).length > 0;
    const isSame = JSON.stringify(languages) === JSON.stringify(getLanguages(asked));
    if (isSame && (isAnswered || this.#underWay === `${id} ${text}`)) return;
    await this.translate(asked);
  }

  /** Tells as soon as the question is on its way. */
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

  /** Nobody waits for it any more. */
  cancel(id: SpokenTurn["id"]): void {
    if (!this.#underWay?.startsWith(`${id} `)) return;
    this.#runs.cancel();
    this.#underWay = undefined;
  }
}

/** A phrase without any wording says nothing, so the machine has to. */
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
