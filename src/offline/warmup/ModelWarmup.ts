import { Watched } from "#/platform/Watched";
import type { AdapterRegistry } from "../adapters/AdapterRegistry";
import { getOfflineAdapterIds } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import type { OfflineModel } from "../catalogue/offlineModel";
import type { NativeInference } from "../inference/NativeInference";
import { type Preloading, preload } from "../inference/sharedInference";
import type { ModelStore } from "../store/ModelStore";

/** Culture codes. */
type WarmupLanguages = readonly [source: string | undefined, target: string | undefined];

interface WarmModel {
  /** The ids and revisions of its models. */
  key: string;
  hasFailed: boolean;
  close(): Promise<void>;
}

interface WarmupState {
  hasFailedModels: boolean;
  retrying: boolean;
}

const idle: WarmupState = { hasFailedModels: false, retrying: false };

/** Keeps the installed models loaded, so that the first sentence doesn't have to wait for them. */
export class ModelWarmup {
  readonly state = new Watched<WarmupState>(idle);
  readonly #store: ModelStore;
  readonly #registry: AdapterRegistry;
  readonly #warm = new Map<string, WarmModel>();
  /** Resolves when an adapter's former model is closed, by adapter id. */
  readonly #closing = new Map<string, Promise<void>>();
  #languages: WarmupLanguages = [undefined, undefined];
  #stopWatching: (() => void) | undefined;
  #installed = "";

  constructor(store: ModelStore, registry: AdapterRegistry) {
    this.#store = store;
    this.#registry = registry;
  }

  /** New languages don't affect loaded models: each session sets its own. */
  start(languages: WarmupLanguages): void {
    this.#languages = languages;
    if (this.#stopWatching) return;
    this.#stopWatching = this.#store.subscribe(() => {
      if (this.#installed !== this.#snapshot()) this.#reconcile();
    });
    this.#reconcile();
    // After a failure the models count as missing. The models' screen shows the reason.
    this.#store.refresh().catch(() => {});
  }

  /** Closes all models. Resolves when running sessions have returned them. */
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

  /** Loads models that were installed, and closes those that were removed or replaced. */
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
      // Two copies of the model may not fit into the memory.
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

  /** Prepares the translation in both directions, if the model supports them. */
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

  /** Undefined while one of the adapter's models is missing or being removed. */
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

  /** Changes when a model is installed or removed, but not with the progress of a download. */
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
