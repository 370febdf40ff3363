/*
 * Carries one input through a pipeline of detection, translation and speech stages and reports
 * events on the way. Each stage names the input it takes, so a result is handed to the stages that
 * name its stage id, down to the last one, before the next sibling runs. Results gather in one
 * list for the closing `complete` event. Once `over` is set, by completion, failure or cancelling,
 * no event leaves; a stage under way still finishes, but its result is dropped.
 */
import { setTimeout as wait } from "node:timers/promises";
import type { HubDependencies, Utterance } from "../contracts";
import { pcmAt } from "../speech/pcmAt";
import { openingOf } from "./listener";
import {
  detector,
  synthesizer,
  translator,
  type Pipeline,
  type Stage,
  type StageOutput,
  type StageValue,
} from "./pipeline";
import type { Fields } from "./protocol";

const voiceRate = 24_000;
/**
 * 24,000 × 2 / 5 = 9,600 bytes, a fifth of a second if a sample takes two bytes.
 */
const chunkBytes = (voiceRate * 2) / 5;

/** The spoken utterance that a text belongs to, and the share of it that the text covers. */
export interface Spoken {
  utterance: Utterance;
  share: number;
  final: boolean;
}

/** Runs the stages after an input, depth first, and reports each result at once. */
export class PipelineRun {
  private readonly outputs: StageOutput[] = [];
  private over = false;
  /**
   * True only while `delay` sleeps, which is when a newer text can end the run.
   */
  private waiting = false;

  constructor(
    private readonly pipeline: Pipeline,
    private readonly operationId: string,
    private readonly deps: Pick<HubDependencies, "translations" | "speech">,
    private readonly report: (event: Fields) => void,
    private readonly spoken?: Spoken,
  ) {}

  /** `first` is the output of a stage that has already run. It is reported at once. */
  async from(input: string, value: StageValue, first?: StageOutput): Promise<void> {
    if (first) this.put(first);
    // A final text goes on even if its utterance is superseded.
    if (this.spoken?.utterance.superseded && !this.spoken.final)
      return this.fail("operation_superseded");
    try {
      if (!(await this.follow(input, value))) return this.fail("unsupported_language");
    } catch (error) {
      console.error("A stage of the lab failed:", error);
      return this.fail("processing_failed");
    }
    const { operationId, outputs } = this;
    this.tell({ type: "complete", result: { operationId, outputs } });
    // Set after the event, because `tell` is mute from then on.
    this.over = true;
  }

  /** A newer partial text has arrived. Ends a run that is still waiting; any other is nearly done. */
  supersede(): void {
    if (this.waiting) this.fail("operation_superseded");
  }

  /** Stops all further events. */
  cancel(): void {
    this.over = true;
  }

  private fail(code: string): void {
    this.tell({ type: "failure", code });
    this.over = true;
  }

  private tell({ type, ...fields }: Fields): void {
    if (!this.over) this.report({ type, operationId: this.operationId, ...fields });
  }

  private put(output: StageOutput): void {
    this.outputs.push(output);
    this.tell({ type: "output", stageId: output.stageId, output });
  }

  /**
   * Returns false as soon as a stage has no output, which happens when a translator knows no
   * direction for the language; `from` reports that as `unsupported_language`. Speech is skipped
   * for a partial text, whose value carries `final: false`. A circle of stages would recurse
   * without end.
   */
  private async follow(input: string, value: StageValue): Promise<boolean> {
    for (const stage of this.pipeline.stages) {
      if (stage.input !== input || (stage.adapter === synthesizer && value.final === false))
        continue;
      const output = await this.run(stage, value);
      if (this.over) return true;
      if (!output) return false;
      this.put(output);
      if (!(await this.follow(stage.id, output.value))) return false;
    }
    return true;
  }

  private async run(stage: Stage, value: StageValue): Promise<StageOutput | undefined> {
    if (stage.adapter === detector) return this.detect(stage, value);
    if (stage.adapter === translator) return this.translate(stage, value);
    return this.speak(stage, value);
  }

  private async detect(
    { id: stageId, languagePair = [] }: Stage,
    { text }: StageValue,
  ): Promise<StageOutput> {
    const { translations } = this.deps;
    const { delayMs, language, ...certainty } = translations.detectTextLanguage(text);
    await this.delay(delayMs);
    const side =
      language === undefined
        ? languagePair[0]
        : languagePair.find(({ cultureCode }) => cultureCode === language);
    // If the text's language is unknown, the first of the pair is assumed; one outside the pair is
    // looked up in the translations instead.
    const code = side?.translationCode ?? translations.translationCodeOf(language ?? "");
    return {
      stageId,
      value: { text },
      audioChunkCount: 0,
      languageDetection: { language: code, ...certainty },
    };
  }

  private async translate(
    { id: stageId, directions = [] }: Stage,
    { text, language, final, latencies }: StageValue,
  ): Promise<StageOutput | undefined> {
    const way = directions.find(
      ({ source }) => source.cultureCode === language || source.translationCode === language,
    );
    if (!way) return undefined;
    const begun = performance.now();
    const translate = (wording: string) =>
      this.deps.translations.translate(
        wording,
        way.source.translationCode,
        way.target.translationCode,
      );
    const { translatedText, delayMs } = translate(text);
    await this.delay(delayMs);
    // A partial text gets the beginning of the whole sentence's translation.
    const { utterance, share = 1 } = this.spoken ?? {};
    // Without an utterance, `whole` stays undefined and the text's own translation is used. A
    // translation given with the utterance comes before a computed one.
    const whole =
      utterance && (utterance.translatedText ?? translate(utterance.text).translatedText);
    return {
      stageId,
      value: {
        text: whole === undefined ? translatedText : openingOf(whole, share),
        language: way.target.cultureCode,
        ...(final === false ? { final } : {}),
        latencies: { ...latencies, translationMs: since(begun) },
      },
      audioChunkCount: 0,
    };
  }

  private async speak(
    { id: stageId, languagePair }: Stage,
    { text, language, latencies }: StageValue,
  ): Promise<StageOutput> {
    const begun = performance.now();
    const culture = language ?? languagePair?.[0]?.cultureCode ?? "";
    const pcm = pcmAt(voiceRate, await this.deps.speech.speak(text, culture));
    const synthesisMs = since(begun);
    let sequence = 0;
    // 20,000 bytes go out as chunks of 9,600, 9,600 and 800 with the sequences 0, 1 and 2, and the
    // count becomes 3. They precede the stage's own `output` event, which follows when `speak`
    // returns.
    for (let at = 0; at < pcm.length; at += chunkBytes) {
      const data = pcm.subarray(at, at + chunkBytes).toString("base64");
      this.tell({ type: "audio", stageId, sequence, data });
      sequence += 1;
    }
    return {
      stageId,
      value: { text, ...(language && { language }), latencies: { ...latencies, synthesisMs } },
      audioChunkCount: sequence,
    };
  }

  private async delay(milliseconds = 0): Promise<void> {
    // Without a delay the run doesn't count as waiting, so it can't be superseded here.
    if (milliseconds <= 0) return;
    this.waiting = true;
    await wait(milliseconds);
    this.waiting = false;
  }
}

const since = (begun: number) => Math.round(performance.now() - begun);
