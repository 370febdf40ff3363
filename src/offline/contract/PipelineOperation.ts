import { base64ToUint8Array } from "#/platform/pcm/base64";
import { Deferred } from "#/platform/scheduling/Deferred";
import { cancelledWork } from "./LinguisticExecutionError";
import type { PipelineResult, StageOutput } from "./stageOutput";

const TIMEOUT_MS = 30_000;
const MOST_AUDIO_BYTES = 16 * 1024 * 1024;

interface OperationOwner {
  /** Called when the work has to stop. */
  onCancel(): void;
  /** Called at the end, after a failure as well. */
  onFinished(): void;
}

/** The results of one input, or of one revision of a transcribed text: the outputs and speech of all stages. */
export class PipelineOperation {
  readonly id: string;
  readonly #owner: OperationOwner;
  readonly #outputs = new Map<string, StageOutput>();
  readonly #waiters = new Map<string, Deferred<StageOutput>>();
  readonly #chunks = new Map<string, Uint8Array[]>();
  readonly #completion = new Deferred();
  readonly #timer: ReturnType<typeof setTimeout>;
  #audioBytes = 0;
  #state: "open" | "completed" | "failed" = "open";
  #error: unknown;
  #cancelled = false;

  constructor(id: string, owner: OperationOwner, timeoutMs = TIMEOUT_MS) {
    this.id = id;
    this.#owner = owner;
    this.#timer = setTimeout(() => {
      this.fail(new Error("Linguistic operation timed out"));
      owner.onCancel();
    }, timeoutMs);
  }

  get cancelled(): boolean {
    return this.#cancelled;
  }

  /** Received so far. */
  get audioBytes(): number {
    return this.#audioBytes;
  }

  /** Waits for a stage's output. One that arrived before a failure can still be read. */
  output(stageId: string): Promise<StageOutput> {
    const output = this.#outputs.get(stageId);
    if (output) return Promise.resolve(output);
    const waiter = this.#waiters.get(stageId) ?? new Deferred<StageOutput>();
    if (this.#state === "failed") waiter.reject(this.#error);
    else if (this.#state === "completed") waiter.reject(noOutput());
    else this.#waiters.set(stageId, waiter);
    return waiter.promise;
  }

  /** Waits for the complete speech of a stage. The signal cancels the whole operation. */
  audio(stageId: string, signal?: AbortSignal): Promise<Uint8Array[]> {
    const audio = this.#collectAudio(stageId, signal);
    audio.catch(() => {});
    return audio;
  }

  async #collectAudio(stageId: string, signal?: AbortSignal): Promise<Uint8Array[]> {
    signal?.addEventListener("abort", this.cancel);
    if (signal?.aborted) this.cancel();
    try {
      await this.#completion.promise;
    } finally {
      signal?.removeEventListener("abort", this.cancel);
    }
    if (this.#cancelled || signal?.aborted) throw cancelledWork();
    const chunks = this.#chunks.get(stageId);
    if (!chunks?.length) throw new Error("No playable audio received");
    return chunks;
  }

  acceptOutput(output: StageOutput): void {
    if (this.#state !== "open") return;
    if (typeof output?.stageId !== "string" || typeof output.value?.text !== "string")
      throw new Error("Invalid stage output");
    this.#outputs.set(output.stageId, output);
    this.#waiters.get(output.stageId)?.resolve(output);
    this.#waiters.delete(output.stageId);
  }

  /** Takes base64 of 16-bit PCM. Ignores repeated chunks. */
  appendAudio(stageId: string, sequence: number, data: string): void {
    if (this.#state !== "open") return;
    if (!Number.isSafeInteger(sequence) || sequence < 0) throw new Error("Invalid audio sequence");
    const chunks = this.#chunks.get(stageId) ?? [];
    if (sequence < chunks.length) return;
    if (sequence > chunks.length) throw incompleteAudio();
    const bytes = base64ToUint8Array(data);
    if (bytes.length === 0 || bytes.length % 2 !== 0) throw new Error("Invalid PCM16 audio");
    this.#audioBytes += bytes.length;
    if (this.#audioBytes > MOST_AUDIO_BYTES) throw new Error("Speech output is too large");
    chunks.push(bytes);
    this.#chunks.set(stageId, chunks);
  }

  /** Ends the operation. Throws if part of the result is missing, and leaves the operation open. */
  complete(result: PipelineResult): void {
    if (this.#state !== "open") return;
    if (result?.operationId !== this.id || !Array.isArray(result.outputs))
      throw new Error("Invalid pipeline result");
    for (const output of result.outputs) {
      if (output?.audioChunkCount !== (this.#chunks.get(output?.stageId)?.length ?? 0))
        throw incompleteAudio();
      this.acceptOutput(output);
    }
    const stages = new Set(result.outputs.map(({ stageId }) => stageId));
    for (const stageId of this.#chunks.keys())
      if (!stages.has(stageId)) throw new Error("Missing audio output");
    this.#state = "completed";
    this.#refuseWaiters(noOutput());
    this.#completion.resolve();
    this.#finish();
  }

  fail(error: unknown, cancelled = false): void {
    if (this.#state !== "open") return;
    this.#state = "failed";
    this.#cancelled ||= cancelled;
    this.#error = error;
    this.#refuseWaiters(error);
    this.#chunks.clear();
    this.#completion.reject(error);
    this.#finish();
  }

  cancel = (): void => {
    this.#cancelled = true;
    if (this.#state !== "open") return;
    this.fail(cancelledWork());
    this.#owner.onCancel();
  };

  #refuseWaiters(error: unknown): void {
    for (const waiter of this.#waiters.values()) waiter.reject(error);
    this.#waiters.clear();
  }

  #finish(): void {
    clearTimeout(this.#timer);
    this.#owner.onFinished();
  }
}

const noOutput = () => new Error("Requested stage produced no output");
const incompleteAudio = () => new Error("Audio stream is incomplete");
