import type { Inference } from "#/platform/inference/types";
import { whenAborted } from "#/platform/scheduling/aborting";
import { cancelledOnDevice, localExecutionError } from "../contract/LinguisticExecutionError";
import { type ModelLoadingHandle, modelLoading } from "../modelLoading/modelLoading";
import { getNativeInference } from "./inferenceModule";
import { type OperationAnswer, type OperationPayloads, readAnswer } from "./inferenceOperations";

/** Full paths of the models' files. The keys are the model's id, "/" and the file's path within the model. */
export type ModelFiles = Readonly<Record<string, string>>;

export interface InferenceOptions {
  /** The speech recogniser's languages, as culture codes. */
  languages?: string[];
  debugLanguage?: boolean;
}

export interface ModelChoice {
  adapterId: string;
  files: ModelFiles;
  options?: InferenceOptions;
}

let lastOpening = 0;
/** Shared by all models, since the native module identifies requests by this number alone. */
let lastRequest = 0;

/** A caller's access to a loaded model. */
export class NativeInference {
  readonly #module: Inference;
  readonly #handle: string;
  readonly #signal: AbortSignal;
  readonly #release: () => Promise<void> | void;
  readonly #pending = new Map<string, Promise<string>>();
  #closing: Promise<void> | undefined;

  private constructor(
    module: Inference,
    handle: string,
    signal: AbortSignal,
    release: () => Promise<void> | void,
  ) {
    this.#module = module;
    this.#handle = handle;
    this.#signal = signal;
    this.#release = release;
  }

  /** Loads a model that is not shared. */
  static async openDedicated(choice: ModelChoice, signal: AbortSignal): Promise<NativeInference> {
    if (signal.aborted) throw cancelledOnDevice();
    const module = getNativeInference();
    const loading = modelLoading.begin(choice.adapterId);
    const handle = await load(module, choice, signal).catch((error: unknown) => {
      if (signal.aborted) {
        loading.close();
        throw cancelledOnDevice();
      }
      loading.fail(error);
      throw localExecutionError(error);
    });
    const opened = new NativeInference(module, handle, signal, () =>
      closeModel(module, handle, loading),
    );
    if (signal.aborted) {
      await opened.dispose();
      throw cancelledOnDevice();
    }
    loading.ready();
    return opened;
  }

  /** Gives another caller access to the same model. Its `dispose` calls `giveBack` and leaves the model open. */
  lend(signal: AbortSignal, giveBack: () => void): NativeInference {
    return new NativeInference(this.#module, this.#handle, signal, giveBack);
  }

  async run<Name extends keyof OperationPayloads>(
    operation: Name,
    payload: OperationPayloads[Name],
    signal = this.#signal,
  ): Promise<OperationAnswer<Name>> {
    const isCancelled = () => Boolean(this.#closing) || signal.aborted || this.#signal.aborted;
    if (isCancelled()) throw cancelledOnDevice();
    lastRequest += 1;
    const id = String(lastRequest);
    const stopListening = whenAborted([signal, this.#signal], () => this.#cancel(id));
    try {
      const call = this.#module.run(this.#handle, id, operation, JSON.stringify(payload));
      this.#pending.set(id, call);
      const answer = await call;
      if (!isCancelled()) return readAnswer[operation](answer) as OperationAnswer<Name>;
    } catch (error) {
      if (!isCancelled()) throw localExecutionError(error);
    } finally {
      this.#pending.delete(id);
      stopListening();
    }
    throw cancelledOnDevice();
  }

  /** Cancels all requests. Resolves when they have ended and the model is released. */
  dispose(): Promise<void> {
    this.#closing ??= this.#close();
    return this.#closing;
  }

  async #close(): Promise<void> {
    for (const id of this.#pending.keys()) this.#cancel(id);
    await Promise.allSettled(this.#pending.values());
    await this.#release();
  }

  #cancel(id: string): void {
    this.#module.cancel(this.#handle, id);
  }
}

async function load(
  module: Inference,
  { adapterId, files, options = {} }: ModelChoice,
  signal: AbortSignal,
): Promise<string> {
  // These runtimes can cancel a model that is still loading. They identify it by `_openingId`.
  const isStoppable = module.minimumIOSVersion !== undefined || module.runtime === "litert";
  if (!isStoppable) return module.open(adapterId, { ...files }, JSON.stringify(options));
  lastOpening += 1;
  const _openingId = `opening:${Date.now()}:${lastOpening}`;
  const stopListening = whenAborted([signal], () => module.cancel(_openingId, ""));
  try {
    return await module.open(adapterId, { ...files }, JSON.stringify({ ...options, _openingId }));
  } finally {
    stopListening();
  }
}

/** Ignores failures: the app couldn't do anything about them. */
async function closeModel(
  module: Inference,
  handle: string,
  loading: ModelLoadingHandle,
): Promise<void> {
  await module.close(handle).catch(() => {});
  loading.close();
}
