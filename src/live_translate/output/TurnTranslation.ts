import type { Culture, Language } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
import { Watched } from "#/state/Watched";
import type { TargetGender } from "#/texts/TargetGender";
import type { ExactPhraseMatch, PhraseLabel } from "../translation/fetchExactPhraseMatch";
import type { MachineTranslationResult } from "../translation/fetchMachineTranslation";

/** What was said, by its language into the other one. */
export interface Turn {
  text: string;
  source: Language;
  target: Language;
  /** Of the patient. */
  gender?: TargetGender;
  isFromDriver: boolean;
}

export interface VerifiedTranslation {
  source: PhraseLabel;
  /** With the one wording that fits the patient. */
  target: PhraseLabel;
}

interface TurnTranslationState {
  isTranslating: boolean;
  hasFailed?: boolean;
  /** The languages of the result. */
  pair?: { source: Culture; target: Culture };
  verified?: VerifiedTranslation;
  machine?: MachineTranslationResult;
}

export interface TurnTranslationMeans {
  findVerified(turn: Turn): Promise<ExactPhraseMatch | undefined>;
  translate(turn: Turn): Promise<MachineTranslationResult | undefined>;
  onResult(turn: Turn, result: TurnTranslationState): void;
}

/** A finished translation doesn't wait longer for a search that hangs. */
const LONGEST_SEARCH_MS = 5000;
/** By then another try is offered. The answer still counts when it comes. */
const LONGEST_WAIT_MS = 15_000;

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * Translates the turn of one screen. A verified phrase wins over the machine, so both are asked at once. Only
 * the turn begun last is shown, spoken and logged.
 */
export class TurnTranslation {
  readonly state = new Watched<TurnTranslationState>({ isTranslating: true });
  private latest?: string;
  private readonly runs = createLatestOnly();

  constructor(private readonly means: TurnTranslationMeans) {}

  readonly cancel = (): void => {
    this.runs.cancel();
    this.latest = undefined;
  };

  /** Does nothing for the turn that it translates already. */
  async follow(turn: Turn | undefined): Promise<void> {
    const wanted = JSON.stringify(
      turn && [turn.text, turn.source.languageCode, turn.target.languageCode, turn.gender],
    );
    if (wanted === this.latest && turn) return;
    this.latest = wanted;
    await this.translate(turn);
  }

  /** Without a turn there is nothing to wait for. */
  async translate(turn: Turn | undefined): Promise<void> {
    const isCurrent = this.runs.begin();
    if (!turn) {
      this.state.set({ isTranslating: false });
      return;
    }
    this.state.set({ isTranslating: true });
    const offering = setTimeout(() => {
      if (isCurrent()) this.state.set({ isTranslating: false, hasFailed: true });
    }, LONGEST_WAIT_MS);
    const translating = this.means.translate(turn);
    const match = await Promise.race([
      this.means.findVerified(turn),
      Promise.all([translating, wait(LONGEST_SEARCH_MS)]).then(() => undefined),
    ]);
    const verified = match && fitToPatient(match, turn.gender);
    const machine = verified ? undefined : await translating;
    clearTimeout(offering);
    if (!isCurrent()) return;
    const pair = { source: turn.source.languageCode, target: turn.target.languageCode };
    if (verified) {
      this.finish(turn, { isTranslating: false, pair, verified });
      return;
    }
    if (machine) this.finish(turn, { isTranslating: false, pair, machine });
    else this.state.set({ isTranslating: false, hasFailed: true });
  }

  private finish(turn: Turn, result: TurnTranslationState): void {
    this.state.set(result);
    // Seen and heard first.
    setTimeout(() => this.means.onResult(turn, result));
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
