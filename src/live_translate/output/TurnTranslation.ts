import type { Culture, Language } from "#/services/records";
import { createLatestOnly } from "#/state/latestOnly";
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

/**
 * Translates the turn of one screen. A verified phrase wins over the machine, so both are asked at once. Only
 * the turn begun last is shown, spoken and logged.
 */
export class TurnTranslation {
  private state: TurnTranslationState = { isTranslating: true };
  private latest?: string;
  private readonly runs = createLatestOnly();
  private readonly listeners = new Set<() => void>();

  constructor(private readonly means: TurnTranslationMeans) {}

  readonly getState = (): TurnTranslationState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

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
      this.show({ isTranslating: false });
      return;
    }
    this.show({ isTranslating: true });
    const translating = this.means.translate(turn);
    const match = await this.means.findVerified(turn);
    if (!isCurrent()) return;
    const pair = { source: turn.source.languageCode, target: turn.target.languageCode };
    const verified = match && fitToPatient(match, turn.gender);
    if (verified) {
      this.finish(turn, { isTranslating: false, pair, verified });
      return;
    }
    const machine = await translating;
    if (!isCurrent()) return;
    if (machine) this.finish(turn, { isTranslating: false, pair, machine });
    else this.show({ isTranslating: false, hasFailed: true });
  }

  private finish(turn: Turn, result: TurnTranslationState): void {
    this.show(result);
    // Seen and heard first.
    setTimeout(() => this.means.onResult(turn, result));
  }

  private show(state: TurnTranslationState): void {
    this.state = state;
    for (const listener of this.listeners) listener();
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
