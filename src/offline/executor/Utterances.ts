import { getOfflineAdapterRuntime } from "../catalogue/adapterIds";
import type { PipelineStage } from "../contract/pipeline";
import type { SessionOpening, TranscriptionResult } from "../contract/pipelineExecutor";
import type { StageOutput } from "../contract/stageOutput";
import { runtimeStats } from "../statistics/runtimeStats";
import { REMEMBERED_MS, type TimeSpan, endOf } from "./Diarization";
import type { StageRunner, Work } from "./StageRunner";

interface Utterance {
  /** The latest revision. */
  result: TranscriptionResult;
  /** The work on that revision. */
  running?: Work;
  /** All stages have run on the final text. */
  isCompleted: boolean;
}

interface UtterancesMeans extends Pick<SessionOpening, "onTranscription" | "resolveTranscription"> {
  /** The transcriber's stage. */
  stage: PipelineStage;
  stages: StageRunner;
  beginWork(): Work;
  speakerOf(part: TimeSpan): string | undefined;
}

/** The utterances of a session. A new revision cancels the work on the previous one. */
export class Utterances {
  readonly #means: UtterancesMeans;
  readonly #utterances = new Map<string, Utterance>();

  constructor(means: UtterancesMeans) {
    this.#means = means;
  }

  hear(heard: TranscriptionResult): void {
    const { stage, stages, beginWork, resolveTranscription, speakerOf } = this.#means;
    const known = this.#utterances.get(heard.resultId);
    if (known && known.result.revision >= heard.revision) return;

    const runtime = getOfflineAdapterRuntime(stage.adapter);
    const transcriptionStats = runtimeStats.snapshot(runtime, stage.adapter);
    const result = resolveTranscription({
      ...heard,
      speakerId: speakerOf(heard) ?? heard.speakerId,
      latencies: { ...heard.latencies, runtime, transcriptionStats },
    });
    const isRepeated = known && saysTheSame(known.result, result);
    const utterance = known ?? { result, isCompleted: false };
    utterance.result = result;
    this.#utterances.set(heard.resultId, utterance);
    if (isRepeated) return;

    const work = beginWork();
    utterance.running?.stop.abort();
    utterance.running?.operation.fail(new Error("offline_superseded"), true);
    utterance.running = work;
    utterance.isCompleted = false;
    const output = this.#report(result, work);
    void stages.run(work, { from: stage.id, value: output.value }, [output]).then(() => {
      if (utterance.running !== work) return;
      utterance.running = undefined;
      utterance.isCompleted = result.final && !work.operation.cancelled;
      this.updateSpeakers();
    });
  }

  /** Reports speakers that were detected after the text was finished. */
  updateSpeakers(): void {
    for (const utterance of this.#utterances.values()) {
      const speakerId = this.#means.speakerOf(utterance.result);
      if (!utterance.isCompleted || !speakerId || speakerId === utterance.result.speakerId)
        continue;
      const revision = utterance.result.revision + 1;
      utterance.result = { ...utterance.result, speakerId, revision };
      const work = this.#means.beginWork();
      const output = this.#report(utterance.result, work);
      work.operation.complete({ operationId: work.operation.id, outputs: [output] });
    }
  }

  /** Keeps long sessions from filling the memory. */
  forgetBefore(clockMs: number): void {
    for (const [id, { isCompleted, running, result }] of this.#utterances)
      if (isCompleted && !running && endOf(result) < clockMs - REMEMBERED_MS)
        this.#utterances.delete(id);
  }

  #report(result: TranscriptionResult, { operation }: Work): StageOutput {
    const { resultId, languageUncertain: _, detectedLanguage: __, ...value } = result;
    const output = {
      stageId: this.#means.stage.id,
      audioChunkCount: 0,
      value: { ...value, segmentId: resultId },
    };
    operation.acceptOutput(output);
    this.#means.onTranscription(result, operation);
    return output;
  }
}

/** While a text grows, the model often repeats it unchanged. */
const saysTheSame = (before: TranscriptionResult, now: TranscriptionResult) =>
  !before.final &&
  !now.final &&
  (
    ["text", "language", "languageUncertain", "detectedLanguage", "speakerId", "offsetMs"] as const
  ).every((field) => before[field] === now[field]);
