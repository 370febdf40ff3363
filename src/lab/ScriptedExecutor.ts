import { SOURCE_ATTRIBUTION } from "#/offline/contract/pipeline";
import type {
  InputSubmission,
  PipelineExecutor,
  SessionIdentity,
  SessionOpening,
  TranscriptionResult,
} from "#/offline/contract/pipelineExecutor";
import { PipelineOperation } from "#/offline/contract/PipelineOperation";
import type { LanguageEvidence, StageOutput, StageValue } from "#/offline/contract/stageOutput";
import { base64ToUint8Array, uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { BYTES_PER_MS } from "#/platform/pcm/samples";
import { wait } from "#/platform/scheduling/wait";
import { drawSpeech } from "#/testing/ScriptedRoom";

/** Runs pipelines by a test's script. A translation is the text in the target's brackets, as in "es(Hello)". */
export class ScriptedExecutor implements PipelineExecutor {
  /** The calls so far. */
  readonly events: string[] = [];
  opening?: SessionOpening;
  /** Replace them to fail, or to delay the caller. */
  onOpen: () => Promise<void> = async () => {};
  onPause: () => Promise<void> = async () => {};
  /** Whether all audio is known to have arrived. */
  hasArrived = true;
  onClose: () => Promise<void> = async () => {};
  translationMs: (text: string) => number = () => 100;
  evidence: LanguageEvidence = { language: "en", score: 0.99 };
  onSpeech: (text: string) => Uint8Array = drawSpeech;
  /** When the last sound arrived. */
  heardAt = 0;
  #heardMs = 0;
  #sessions = 0;
  #identity?: SessionIdentity;
  #operations = 0;
  readonly #open = new Set<PipelineOperation>();

  async initializeSession(opening: SessionOpening): Promise<SessionIdentity> {
    if (this.opening) throw new Error("A session is open");
    this.opening = opening;
    this.events.push(`opens ${opening.pipeline.id}`);
    await this.onOpen();
    if (this.opening !== opening) throw new Error("Cancelled");
    this.#sessions += 1;
    this.#identity = { interactionId: "lab", attemptId: String(this.#sessions) };
    return this.#identity;
  }

  /** A text is recognised, of what was heard last. */
  hear(resultId: string, text: string, more: Partial<TranscriptionResult> = {}): void {
    const { opening } = this;
    if (!opening) throw new Error("Nobody listens");
    const result = opening.resolveTranscription({
      resultId,
      revision: 1,
      text,
      language: "en-US",
      final: true,
      offsetMs: Math.max(0, this.#heardMs - 200),
      durationMs: 200,
      ...more,
    });
    const operation = this.#createOperation();
    opening.onTranscription(result, operation);
    void this.#work(operation, "transcriber", result);
  }

  submitInput(_session: SessionIdentity, { inputId, value }: InputSubmission): PipelineOperation {
    this.events.push(`${inputId}: ${value.text}`);
    const operation = this.#createOperation();
    void this.#work(operation, inputId, value);
    return operation;
  }

  async appendAudio(_session: SessionIdentity, audio: string): Promise<void> {
    this.#heardMs += base64ToUint8Array(audio).length / BYTES_PER_MS;
    this.heardAt = Date.now();
  }
  async completeTranscriptionInput(): Promise<boolean> {
    await this.onPause();
    this.events.push("pauses");
    return this.hasArrived;
  }
  async resumeTranscription(): Promise<void> {
    this.events.push("resumes");
  }
  async cancelSession(identity?: SessionIdentity): Promise<void> {
    if (!this.opening || (identity && identity !== this.#identity)) return;
    this.opening = undefined;
    this.events.push("closes");
    for (const operation of this.#open) operation.cancel();
    await this.onClose();
  }

  #createOperation(): PipelineOperation {
    this.#operations += 1;
    const operation: PipelineOperation = new PipelineOperation(String(this.#operations), {
      onCancel() {},
      onFinished: () => this.#open.delete(operation),
    });
    this.#open.add(operation);
    return operation;
  }

  async #work(operation: PipelineOperation, inputId: string, value: StageValue): Promise<void> {
    const { stages, outputs } = this.opening!.pipeline;
    const given: StageOutput[] = [];
    const visit = async (input: string, source: StageValue): Promise<void> => {
      for (const stage of stages.filter((other) => other.input === input)) {
        if (stage.adapter === SOURCE_ATTRIBUTION) continue;
        const { id: stageId, outputType, directions } = stage;
        if (outputType === "audio" && source.final === false) continue;
        let output: StageOutput = { stageId, value: source, audioChunkCount: 0 };
        if (outputType === "audio") {
          const sound = uint8ArrayToBase64(this.onSpeech(source.text));
          operation.appendAudio(stageId, 0, sound);
          output = { ...output, audioChunkCount: 1 };
        } else if (directions) {
          await wait(this.translationMs(source.text));
          const { target } = directions.find((way) => way.source.cultureCode === source.language)!;
          const text = `${target.translationCode}(${source.text})`;
          output = { ...output, value: { ...source, text, language: target.cultureCode } };
        } else output = { ...output, languageDetection: this.evidence };
        if (outputs.includes(stageId)) operation.acceptOutput(output);
        given.push(output);
        await visit(stageId, output.value);
      }
    };
    try {
      await visit(inputId, value);
      operation.complete({ operationId: operation.id, outputs: given });
    } catch (error) {
      operation.fail(error);
    }
  }
}
