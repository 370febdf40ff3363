import { Watched } from "#/platform/Watched";
import type { AdapterRegistry } from "../adapters/AdapterRegistry";
import { getOfflineAdapterIds } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import type { OfflineModel } from "../catalogue/offlineModel";
import type { NativeInference } from "../inference/NativeInference";
import { type Preloading, preload } from "../inference/sharedInference";
import type { ModelStore } from "../store/ModelStore";

/** The culture codes of both sides, where they are known. */
type WarmupLanguages = readonly [source: string | undefined, target: string | undefined];

interface WarmModel {
  /** Which files it was loaded from. */
  key: string;
  hasFailed: boolean;
  close(): Promise<void>;
}

interface WarmupState {
  hasFailedModels: boolean;
  retrying: boolean;
}

const idle: WarmupState = { hasFailedModels: false, retrying: false };

/** Keeps the models loaded while they may be needed at any moment, so that the first sentence doesn't wait. */
export class ModelWarmup {
  readonly state = new Watched<WarmupState>(idle);
  readonly #store: ModelStore;
  readonly #registry: AdapterRegistry;
  readonly #warm = new Map<string, WarmModel>();
  /** The last end of each adapter's model. */
  readonly #closing = new Map<string, Promise<void>>();
  #languages: WarmupLanguages = [undefined, undefined];
  #stopWatching: (() => void) | undefined;
  #installed = "";

  constructor(store: ModelStore, registry: AdapterRegistry) {
    this.#store = store;
    this.#registry = registry;
  }

  /** Models that are loaded already keep their languages: each session sets its own. */
  start(languages: WarmupLanguages): void {
    this.#languages = languages;
    if (this.#stopWatching) return;
    this.#stopWatching = this.#store.subscribe(() => {
      if (this.#installed !== this.#snapshot()) this.#reconcile();
    });
    this.#reconcile();
    // What can't be looked at isn't installed, and the models' screen tells why.
    this.#store.refresh().catch(() => {});
  }

  /** Frees the memory, once sessions under way have ended. */
  async stop(): Promise<void> {
    this.#stopWatching?.();
    this.#stopWatching = undefined;
    const closing = [...this.#warm.values()].map(({ close }) => close());
    this.#warm.clear();
    this.state.set(idle);
    await Promise.all(closing);
  }

  retryFailedModels = async (): Promise<void> => {
    const failed = [...this.#warm].filter(([, { hasFailed }]) => hasFailed);
    if (this.state.get().retrying || failed.length === 0) return;
    this.state.set({ hasFailedModels: true, retrying: true });
    await Promise.all(failed.map(([, { close }]) => close()));
    if (!this.#stopWatching) return;
    for (const [id, model] of failed) if (this.#warm.get(id) === model) this.#warm.delete(id);
    this.state.set(idle);
    this.#reconcile();
  };

  /** Loads what is installed and not yet loaded, and lets go of the rest. */
  #reconcile(): void {
    this.#installed = this.#snapshot();
    const wanted = new Map<string, string>();
    for (const id of Object.values(getOfflineAdapterIds())) {
      const key = this.#keyOf(id);
      if (key !== undefined) wanted.set(id, key);
    }
    for (const [id, { key, close }] of this.#warm) {
      if (wanted.get(id) === key) continue;
      this.#warm.delete(id);
      void close();
    }
    for (const [id, key] of wanted) if (!this.#warm.has(id)) this.#load(id, key);
    this.#tellFailures();
  }

  #load(adapterId: string, key: string): void {
    const loading = new AbortController();
    let closing: Promise<void> | undefined;
    const close = () => {
      closing ??= release();
      this.#closing.set(adapterId, closing);
      return closing;
    };
    const formerClosed = this.#closing.get(adapterId);
    const lease = this.#store.acquire(this.#registry.modelsFor(adapterId), close);
    const model = preload({
      adapterId,
      // The memory may not hold the same model twice.
      files: lease.then(async ({ files }) => {
        await formerClosed;
        return files;
      }),
      signal: loading.signal,
      ...this.#settingsOf(adapterId),
    });
    const release = async () => {
      const closed = model.close();
      loading.abort();
      await closed;
      await lease.then(
        (granted) => granted.release(),
        () => {},
      );
    };
    const warm: WarmModel = { key, hasFailed: false, close };
    this.#warm.set(adapterId, warm);
    model.ready.catch(() => {
      if (loading.signal.aborted || this.#warm.get(adapterId) !== warm) return;
      warm.hasFailed = true;
      this.#tellFailures();
      void close();
    });
  }

  #settingsOf(adapterId: string): Pick<Preloading, "options" | "warmUp" | "exclusive"> {
    const ids = getOfflineAdapterIds();
    const [source, target] = this.#languages;
    const languages = source && target ? [source, target] : undefined;
    if (adapterId === ids.transcriber)
      return { exclusive: true, options: languages && { languages, debugLanguage: false } };
    if (adapterId === ids.translator)
      return { warmUp: async (model) => languages && this.#prepare(model, languages) };
    return { exclusive: adapterId === ids.voiceActivityDetector || adapterId === ids.diarizer };
  }

  /** Both directions, where the model serves them. */
  async #prepare(model: NativeInference, cultures: string[]): Promise<void> {
    const [source, target] = cultures.map(baseLanguage) as [string, string];
    const isServed = this.#modelsOf(getOfflineAdapterIds().translator).every(
      ({ languages }) =>
        languages.length === 0 ||
        [source, target].every((language) => languages.includes(language)),
    );
    if (!isServed || source === target) return;
    await model.run("prepare", { source, target });
    await model.run("prepare", { source: target, target: source });
  }

  /** Undefined while a model is missing or on its way out. */
  #keyOf(adapterId: string): string | undefined {
    const models = this.#modelsOf(adapterId);
    const areThere = models.every(
      (model) =>
        this.#store.status(model).state === "installed" && !this.#store.isRemoving(model.id),
    );
    return areThere ? models.map(({ id, revision }) => `${id}:${revision}`).join("|") : undefined;
  }

  #modelsOf(adapterId: string): OfflineModel[] {
    const ids = this.#registry.modelsFor(adapterId);
    return this.#store.catalogue.filter(({ id }) => ids.includes(id));
  }

  /** Downloads publish their progress all the time, which changes nothing here. */
  #snapshot(): string {
    return Object.values(getOfflineAdapterIds())
      .map((id) => this.#keyOf(id))
      .join();
  }

  #tellFailures(): void {
    const hasFailedModels = [...this.#warm.values()].some(({ hasFailed }) => hasFailed);
    const state = this.state.get();
    if (state.hasFailedModels !== hasFailedModels) this.state.set({ ...state, hasFailedModels });
  }
}
