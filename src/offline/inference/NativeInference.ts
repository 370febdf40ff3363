import type { Inference } from "#/platform/inference/types";
import { whenAborted } from "#/platform/scheduling/aborting";
import { cancelledOnDevice, localExecutionError } from "../contract/LinguisticExecutionError";
import { type ModelLoadingHandle, modelLoading } from "../modelLoading/modelLoading";
import { getNativeInference } from "./inferenceModule";
import { type OperationAnswer, type OperationPayloads, readAnswer } from "./inferenceOperations";

/** Full paths of the models' files, by model id, "/" and the file's path within the model. */
export type ModelFiles = Readonly<Record<string, string>>;

export interface InferenceOptions {
  /** Culture codes that the speech recogniser listens for. */
  languages?: string[];
  debugLanguage?: boolean;
}

export interface ModelChoice {
  adapterId: string;
  files: ModelFiles;
  options?: InferenceOptions;
}

let lastOpening = 0;
/** One count for all models, since the module tells requests apart by their number alone. */
let lastRequest = 0;

/** One user's access to a loaded model. */
export class NativeInference {
  readonly #module: Inference;
  readonly #handle: string;
  readonly #signal: AbortSignal;
  readonly #letGo: () => Promise<void> | void;
  readonly #pending = new Map<string, Promise<string>>();
  #closing: Promise<void> | undefined;

  private constructor(
    module: Inference,
    handle: string,
    signal: AbortSignal,
    letGo: () => Promise<void> | void,
  ) {
    this.#module = module;
    this.#handle = handle;
    this.#signal = signal;
    this.#letGo = letGo;
  }

  /** Loads the model for this caller alone. */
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

  /** The same loaded model for another user, who gives it back instead of closing it. */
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

  /** Ends when the requests under way have ended and the model is released. */
  dispose(): Promise<void> {
    this.#closing ??= this.#close();
    return this.#closing;
  }

  async #close(): Promise<void> {
    for (const id of this.#pending.keys()) this.#cancel(id);
    await Promise.allSettled(this.#pending.values());
    await this.#letGo();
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
  // Some runtimes can stop loading half-way, and know an opening by such an id.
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

/** What can't be closed is gone as far as the app can tell. */
async function closeModel(
  module: Inference,
  handle: string,
  loading: ModelLoadingHandle,
): Promise<void> {
  await module.close(handle).catch(() => {});
  loading.close();
}
