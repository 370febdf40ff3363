import { unlessAborted } from "#/platform/scheduling/aborting";
import { target } from "#/platform/target";
import type {
  Diarizer,
  OfflineAdapter,
  Transcriber,
  TranscriptionSession,
  VoiceActivityDetector,
} from "../adapters/adapterContract";
import type { AdapterRegistry } from "../adapters/AdapterRegistry";
import { cancelledOnDevice } from "../contract/LinguisticExecutionError";
import { type PipelineStage, SOURCE_ATTRIBUTION } from "../contract/pipeline";
import type {
  InputSubmission,
  SessionIdentity,
  SessionOpening,
} from "../contract/pipelineExecutor";
import { PipelineOperation } from "../contract/PipelineOperation";
import type { AudioPacket } from "../inference/inferenceOperations";
import { BackgroundWorkScheduling } from "../scheduling/BackgroundWorkScheduling";
import type { ModelLease } from "../store/ModelStore";
import { Diarization } from "./Diarization";
import { StageRunner, type Work } from "./StageRunner";
import { Utterances } from "./Utterances";

const OPERATION_LIMIT_MS = 120_000;

type SoundFilter = (packet: AudioPacket) => Promise<AudioPacket>;

export interface SessionMeans {
  registry: AdapterRegistry;
  acquire(modelIds: readonly string[]): Promise<ModelLease>;
  /** Called when the session can't continue. */
  onFailure(error: Error): void;
}

/** One run of a pipeline, from leasing its models to disposing its adapters. */
export class OfflineSession {
  readonly identity: SessionIdentity;
  readonly #opening: SessionOpening;
  readonly #means: SessionMeans;
  readonly #end = new AbortController();
  readonly #backgroundWork: BackgroundWorkScheduling | undefined;
  readonly #operations = new Set<PipelineOperation>();
  #operationCount = 0;
  #preparation: Promise<void> | undefined;
  #lease: ModelLease | undefined;
  #adapters: ReadonlyMap<string, OfflineAdapter> = new Map();
  #stages: StageRunner | undefined;
  /** Applied to audio before it is transcribed. */
  #filters: SoundFilter[] = [];
  #diarization: Diarization | undefined;
  #utterances: Utterances | undefined;
  #transcription: TranscriptionSession | undefined;
  /** The length of all accepted audio. */
  #clockMs = 0;
  #isPaused = false;
  /** Resolves when the latest packet has been handed to the transcriber. After a failure all further packets fail, too. */
  #sound: Promise<void> = Promise.resolve();
  #closing: Promise<void> | undefined;

  constructor(identity: SessionIdentity, opening: SessionOpening, means: SessionMeans) {
    this.identity = identity;
    this.#opening = opening;
    this.#means = means;
    // On Android, speech recognition falls behind the microphone while other models run.
    if (target === "android") this.#backgroundWork = new BackgroundWorkScheduling(this.#end.signal);
  }

  prepare(modelIds: readonly string[]): Promise<void> {
    this.#preparation = this.#prepare(modelIds);
    return this.#preparation;
  }

  submitInput({ inputId, value }: InputSubmission): PipelineOperation {
    if (!this.#stages || !this.#takesText(inputId)) throw new Error("offline_invalidInput");
    const work = this.#beginWork();
    void this.#stages.run(work, { from: inputId, value });
    return work.operation;
  }

  appendAudio(packet: Pick<AudioPacket, "pcm" | "durationMs">): Promise<void> {
    const transcription = this.#transcription;
    if (this.#isPaused || !transcription) throw new Error("offline_invalidInput");
    const heard = { ...packet, offsetMs: this.#clockMs };
    this.#clockMs += packet.durationMs;
    this.#backgroundWork?.acceptedAudio(packet.durationMs);
    this.#sound = this.#sound
      .then(() => this.#pass(heard, transcription))
      .finally(() => this.#backgroundWork?.completedAudio(packet.durationMs));
    this.#sound.catch(() => {});
    return this.#sound;
  }

  async completeInput(): Promise<void> {
    this.#isPaused = true;
    await this.#sound;
    await this.#transcription?.pause();
  }

  async resumeInput(): Promise<void> {
    await this.#transcription?.resume();
    this.#isPaused = false;
  }

  /** Stops all work at once. Resolves when the models have been released. */
  close(): Promise<void> {
    this.#closing ??= this.#close();
    return this.#closing;
  }

  async #close(): Promise<void> {
    this.#end.abort();
    for (const operation of this.#operations) operation.cancel();
    await this.#preparation?.catch(() => {});
    await Promise.allSettled([...this.#adapters.values()].map((adapter) => adapter.dispose()));
    this.#lease?.release();
  }

  async #prepare(modelIds: readonly string[]): Promise<void> {
    const { pipeline } = this.#opening;
    const { signal } = this.#end;
    this.#lease = await this.#takeLease(modelIds);
    this.#adapters = await this.#means.registry.initialize(pipeline, {
      files: this.#lease.files,
      signal,
      backgroundWork: this.#backgroundWork,
    });
    this.#checkOn();
    this.#stages = new StageRunner(pipeline, this.#adapters);
    for (const stage of pipeline.stages) {
      const adapter = this.#adapters.get(stage.adapter);
      if (adapter?.capability !== "transcriber") continue;
      await this.#listen(stage, adapter);
      break;
    }
    this.#checkOn();
  }

  /** Verifying large files takes long. If the session ends meanwhile, the late lease is released at once. */
  async #takeLease(modelIds: readonly string[]): Promise<ModelLease> {
    const lease = this.#means.acquire(modelIds);
    try {
      return await unlessAborted(lease, [this.#end.signal], cancelledOnDevice);
    } catch (error) {
      lease.then(
        (late) => late.release(),
        () => {},
      );
      throw error;
    }
  }

  async #listen(stage: PipelineStage, transcriber: Transcriber): Promise<void> {
    const { inputs, stages } = this.#opening.pipeline;
    let { input } = stage;
    while (!inputs.some(({ id }) => id === input)) {
      const before = stages.find(({ id }) => id === input);
      const adapter = before && this.#adapters.get(before.adapter);
      if (adapter?.capability !== "voiceActivityDetector" && adapter?.capability !== "diarizer")
        throw new Error("offline_invalidPipeline");
      this.#filters.unshift(this.#filterOf(adapter));
      input = before!.input;
    }
    const utterances = new Utterances({
      ...this.#opening,
      stage,
      stages: this.#stages!,
      beginWork: () => this.#beginWork(),
      speakerOf: (part) => this.#diarization?.speakerOf(part),
    });
    this.#utterances = utterances;
    this.#transcription = await transcriber.start(
      stage.languagePair ?? [],
      (result) => {
        if (!this.#end.signal.aborted) utterances.hear(result);
      },
      (error) => this.#fail(error),
    );
  }

  #filterOf(adapter: VoiceActivityDetector | Diarizer): SoundFilter {
    if (adapter.capability === "voiceActivityDetector") return (packet) => adapter.process(packet);
    const diarization = new Diarization({
      diarizer: adapter,
      signal: this.#end.signal,
      backgroundWork: this.#backgroundWork,
      clockMs: () => this.#clockMs,
      onSpeakers: () => this.#utterances?.updateSpeakers(),
      onIdle: () => this.#forget(),
      onFailure: (error) => this.#fail(error),
    });
    this.#diarization = diarization;
    return async (packet) => {
      diarization.add(packet);
      return packet;
    };
  }

  async #pass(packet: AudioPacket, transcription: TranscriptionSession): Promise<void> {
    let heard = packet;
    for (const filter of this.#filters) {
      this.#checkOn();
      heard = await filter(heard);
    }
    this.#checkOn();
    await transcription.append(heard);
    this.#forget();
  }

  /** Frees memory, unless the speakers of old utterances are still being detected. */
  #forget(): void {
    if (!this.#diarization?.isBusy) this.#utterances?.forgetBefore(this.#clockMs);
  }

  #takesText(inputId: string): boolean {
    const { inputs, stages } = this.#opening.pipeline;
    const stage = stages.find(({ id }) => id === inputId);
    if (!stage) return inputs.some(({ id, type }) => id === inputId && type === "text");
    return (
      stage.adapter === SOURCE_ATTRIBUTION ||
      this.#adapters.get(stage.adapter)?.capability === "transcriber"
    );
  }

  #beginWork(): Work {
    this.#operationCount += 1;
    const stop = new AbortController();
    const operation = new PipelineOperation(
      `${this.identity.interactionId}:${this.#operationCount}`,
      {
        onCancel: () => stop.abort(),
        onFinished: () => this.#operations.delete(operation),
      },
      OPERATION_LIMIT_MS,
    );
    this.#operations.add(operation);
    return { operation, stop };
  }

  #fail(error: Error): void {
    if (!this.#end.signal.aborted) this.#means.onFailure(error);
  }

  #checkOn(): void {
    if (this.#end.signal.aborted) throw cancelledOnDevice();
  }
}
