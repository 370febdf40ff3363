import { Deferred } from "#/platform/scheduling/Deferred";
import { unlessAborted, whenAborted } from "#/platform/scheduling/aborting";
import { cancelledOnDevice } from "../contract/LinguisticExecutionError";
import { modelLoading } from "../modelLoading/modelLoading";
import {
  type InferenceOptions,
  type ModelChoice,
  type ModelFiles,
  NativeInference,
} from "./NativeInference";

export interface Preloading {
  adapterId: string;
  files: ModelFiles | Promise<ModelFiles>;
  signal: AbortSignal;
  options?: InferenceOptions;
  /** Runs on the loaded model before it is lent for the first time. */
  warmUp?: (model: NativeInference) => Promise<void>;
  /** The model keeps the state of an audio stream, so only one caller at a time can use it. */
  exclusive?: boolean;
}

/** Preloaded models, by adapter id. */
const shared = new Map<string, SharedInference>();

/** A preloaded model, which sessions borrow. */
class SharedInference {
  readonly files: Promise<ModelFiles>;
  /** Rejects if the model can't be loaded. */
  readonly ready: Promise<void>;
  readonly #model: Promise<NativeInference>;
  readonly #adapterId: string;
  readonly #isExclusive: boolean;
  readonly #unused = new Deferred();
  readonly #waiting: Deferred[] = [];
  #users = 0;
  #isRetired = false;
  #closing: Promise<void> | undefined;

  constructor(preloading: Preloading) {
    this.#adapterId = preloading.adapterId;
    this.#isExclusive = preloading.exclusive ?? false;
    this.files = Promise.resolve(preloading.files);
    this.#model = this.#load(preloading);
    this.ready = this.#model.then(() => {});
    // `borrow` reports the failure.
    this.files.catch(() => {});
    this.ready.catch(() => this.#retire());
  }

  get isRetired(): boolean {
    return this.#isRetired;
  }

  async borrow(signal: AbortSignal, options: InferenceOptions = {}): Promise<NativeInference> {
    const model = await unlessAborted(this.#model, [signal], cancelledOnDevice);
    await this.#takeTurn(signal);
    const borrowed = model.lend(signal, () => this.#takeBack());
    try {
      if (signal.aborted || this.#isRetired) throw cancelledOnDevice();
      if (this.#isExclusive) await borrowed.run("reset", {});
      if (options.languages) await borrowed.run("configure", { languages: options.languages });
      return borrowed;
    } catch (error) {
      await borrowed.dispose();
      throw error;
    }
  }

  /** Stops lending the model, and disposes it when the last borrower has returned it. */
  close(): Promise<void> {
    this.#closing ??= this.#close();
    return this.#closing;
  }

  async #close(): Promise<void> {
    this.#retire();
    await this.#unused.promise;
    await this.#model.then(
      (model) => model.dispose(),
      () => {},
    );
  }

  async #load({ adapterId, files, signal, options, warmUp }: Preloading): Promise<NativeInference> {
    const loading = modelLoading.begin(adapterId);
    try {
      const model = await NativeInference.openDedicated(
        { adapterId, files: await files, options },
        signal,
      );
      try {
        await warmUp?.(model);
      } catch (error) {
        await model.dispose();
        throw error;
      }
      return model;
    } catch (error) {
      if (!signal.aborted) loading.fail(error);
      throw error;
    } finally {
      loading.close();
    }
  }

  #retire(): void {
    this.#isRetired = true;
    if (shared.get(this.#adapterId) === this) shared.delete(this.#adapterId);
    for (const turn of this.#waiting.splice(0)) turn.reject(cancelledOnDevice());
    if (this.#users === 0) this.#unused.resolve();
  }

  async #takeTurn(signal: AbortSignal): Promise<void> {
    if (this.#isRetired) throw cancelledOnDevice();
    if (!this.#isExclusive || this.#users === 0) {
      this.#users += 1;
      return;
    }
    const turn = new Deferred();
    this.#waiting.push(turn);
    const stopListening = whenAborted([signal], () => {
      const place = this.#waiting.indexOf(turn);
      if (place >= 0) this.#waiting.splice(place, 1);
      turn.reject(cancelledOnDevice());
    });
    await turn.promise.finally(stopListening);
  }

  /** Gives the model to the borrower that has waited longest. */
  #takeBack(): void {
    const next = this.#waiting.shift();
    if (next) return next.resolve();
    this.#users -= 1;
    if (this.#isRetired && this.#users === 0) this.#unused.resolve();
  }
}

/** Loads a model before it is needed. It replaces an earlier one of the same adapter. */
export function preload(preloading: Preloading): SharedInference {
  const loaded = new SharedInference(preloading);
  shared.set(preloading.adapterId, loaded);
  return loaded;
}

/** Borrows the preloaded model if it has the same files. Otherwise loads one for this caller alone. */
export async function open(choice: ModelChoice, signal: AbortSignal): Promise<NativeInference> {
  if (signal.aborted) throw cancelledOnDevice();
  const loaded = shared.get(choice.adapterId);
  if (loaded) {
    const loadedFiles = await unlessAborted(loaded.files, [signal], cancelledOnDevice);
    if (loaded.isRetired) throw cancelledOnDevice();
    if (isSameModel(loadedFiles, choice.files)) return loaded.borrow(signal, choice.options);
  }
  return NativeInference.openDedicated(choice, signal);
}

/** A model without files matches every request. */
function isSameModel(loaded: ModelFiles, wanted: ModelFiles): boolean {
  const keys = Object.keys(loaded);
  return (
    keys.length === 0 ||
    (keys.some((key) => wanted[key] === loaded[key]) &&
      keys.every((key) => wanted[key] === undefined || wanted[key] === loaded[key]))
  );
}
