import type { OfflineAdapter, Synthesizer, Translator } from "../adapters/adapterContract";
import { getOfflineAdapterRuntime } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import { cancelledOnDevice, localExecutionError } from "../contract/LinguisticExecutionError";
import {
  type LinguisticPipeline,
  type PipelineStage,
  SOURCE_ATTRIBUTION,
} from "../contract/pipeline";
import type { PipelineOperation } from "../contract/PipelineOperation";
import type { StageOutput, StageValue } from "../contract/stageOutput";
import { runtimeStats } from "../statistics/runtimeStats";

const MOST_CHARACTERS = 50_000;

/** An operation, and the controller that stops its stages. */
export interface Work {
  operation: PipelineOperation;
  stop: AbortController;
}

/** A text, and the id of the stage or input that it comes from. */
interface Start {
  from: string;
  value: StageValue;
}

type StageStep = Omit<StageOutput, "stageId" | "audioChunkCount"> & { audioChunkCount?: number };

/** Runs a text through the stages of a session's pipeline. */
export class StageRunner {
  readonly #pipeline: LinguisticPipeline;
  readonly #adapters: ReadonlyMap<string, OfflineAdapter>;
  readonly #used = new Set<string>();

  constructor(pipeline: LinguisticPipeline, adapters: ReadonlyMap<string, OfflineAdapter>) {
    this.#pipeline = pipeline;
    this.#adapters = adapters;
  }

  /** Runs all stages behind the start, and ends the operation. */
  async run(work: Work, start: Start, outputs: StageOutput[] = []): Promise<void> {
    const { operation } = work;
    const { value } = start;
    const { signal } = work.stop;
    try {
      if (value.text.length > MOST_CHARACTERS) throw new Error("offline_inputTooLarge");
      await this.#feed(work, start, outputs);
      checkOn(signal);
      operation.complete({
        operationId: operation.id,
        outputs: outputs.filter(({ stageId }) => this.#isWanted(stageId)),
      });
    } catch (error) {
      operation.fail(localExecutionError(error), signal.aborted);
    }
  }

  async #feed(work: Work, { from, value }: Start, outputs: StageOutput[]): Promise<void> {
    for (const stage of this.#fedBy(from)) {
      checkOn(work.stop.signal);
      const step = await this.#runStage(stage, value, work);
      checkOn(work.stop.signal);
      if (!step) continue;
      const output = { stageId: stage.id, audioChunkCount: 0, ...step };
      outputs.push(output);
      if (this.#isWanted(stage.id)) work.operation.acceptOutput(output);
      await this.#feed(work, { from: stage.id, value: output.value }, outputs);
    }
  }

  /** Gives undefined if the text isn't to be spoken yet. */
  async #runStage(
    stage: PipelineStage,
    value: StageValue,
    work: Work,
  ): Promise<StageStep | undefined> {
    const adapter = this.#adapters.get(stage.adapter);
    switch (adapter?.capability) {
      case "languageTextDetector":
        return {
          value,
          languageDetection: await adapter.detect(value.text, stage.languagePair ?? []),
        };
      case "translator":
        return { value: await this.#translate(stage, adapter, value, work.stop.signal) };
      case "synthesizer":
        // A text that may still change is shown, but not spoken.
        return value.final === false ? undefined : this.#speak(stage, adapter, value, work);
      default:
        throw new Error("offline_invalidPipeline");
    }
  }

  async #translate(
    stage: PipelineStage,
    adapter: Translator,
    value: StageValue,
    signal: AbortSignal,
  ): Promise<StageValue> {
    const { text, language } = value;
    const direction = stage.directions?.find(
      ({ source }) => language && baseLanguage(source.cultureCode) === baseLanguage(language),
    );
    const target = direction?.target ?? stage.targetLanguage;
    if (!language || !target) throw new Error("offline_languageUnsupported");
    if (value.final !== false) this.#prepareSpeechOf(stage);

    const to = target.translationCode;
    const translationFirstUse = this.#isFirstUse(`${stage.adapter}:${language}:${to}`);
    const [, translationLoadMs] = await timed(
      adapter.prepare?.({ source: language, target: to }, signal),
    );
    const wanted = { source: direction?.source.translationCode ?? language, target: to };
    const [translation, translationMs] = await timed(adapter.translate(text, wanted, signal));
    return {
      ...value,
      text: translation,
      language: target.cultureCode,
      latencies: {
        ...value.latencies,
        runtime: getOfflineAdapterRuntime(stage.adapter),
        translationMs,
        translationLoadMs,
        translationFirstUse,
        translationStats: await statsOf(stage.adapter),
      },
    };
  }

  async #speak(
    stage: PipelineStage,
    adapter: Synthesizer,
    value: StageValue,
    { operation, stop }: Work,
  ): Promise<StageStep> {
    const { signal } = stop;
    const { text, language } = value;
    if (!language) throw new Error("offline_languageUnsupported");
    let audioChunkCount = 0;
    const onChunk = (chunk: string) => {
      if (signal.aborted) return;
      operation.appendAudio(stage.id, audioChunkCount, chunk);
      audioChunkCount += 1;
    };
    const synthesisFirstUse = this.#isFirstUse(stage.adapter);
    const [, synthesisLoadMs] = await timed(adapter.prepare?.());
    const [, synthesisMs] = await timed(adapter.synthesize({ text, language, onChunk }, signal));
    const runtime = getOfflineAdapterRuntime(stage.adapter);
    const latencies = {
      ...value.latencies,
      runtime,
      synthesisRuntime: runtime,
      synthesisMs,
      synthesisLoadMs,
      synthesisFirstUse,
      synthesisStats: await statsOf(stage.adapter),
    };
    return { value: { ...value, latencies }, audioChunkCount };
  }

  /** Loads the synthesizer while the text is being translated. */
  #prepareSpeechOf(stage: PipelineStage): void {
    for (const { adapter: id } of this.#fedBy(stage.id)) {
      const adapter = this.#adapters.get(id);
      // The synthesis fails with the same error and reports it.
      if (adapter?.capability === "synthesizer") adapter.prepare?.().catch(() => {});
    }
  }

  #fedBy(id: string): PipelineStage[] {
    return this.#pipeline.stages.filter(
      ({ input, execution, adapter }) =>
        input === id && execution === "offline" && adapter !== SOURCE_ATTRIBUTION,
    );
  }

  #isWanted(stageId: string): boolean {
    return this.#pipeline.outputs.includes(stageId);
  }

  #isFirstUse(key: string): boolean {
    const isFirst = !this.#used.has(key);
    this.#used.add(key);
    return isFirst;
  }
}

function checkOn(signal: AbortSignal): void {
  if (signal.aborted) throw cancelledOnDevice();
}

async function timed<T>(work: T | Promise<T>): Promise<[T, number]> {
  const start = performance.now();
  const result = await work;
  return [result, performance.now() - start];
}

async function statsOf(adapterId: string) {
  await runtimeStats.waitForSample(runtimeStats.refresh());
  return runtimeStats.snapshot(getOfflineAdapterRuntime(adapterId), adapterId);
}
