import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import { files as deviceFiles, isStorageFull } from "#/platform/files";
import type { Files } from "#/platform/files/types";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { type Watchable, Watched } from "#/platform/Watched";
import { cancelledOnDevice } from "../contract/LinguisticExecutionError";
import { fetchArtifact, refuseUnsafe } from "./fetchArtifact";
import { hasPlainNames, MARKER, totalBytesOf } from "./modelFolders";
import { VerifiedFiles } from "./VerifiedFiles";

const toldFailures = [
  "offline_accessRequired",
  "offline_integrityFailed",
  "offline_storageFull",
  "offline_downloadFailed",
] as const;
type ModelFailure = (typeof toldFailures)[number];

export interface ModelStatus {
  state: "missing" | "downloading" | "installed" | "failed" | "cancelled";
  downloadedBytes: number;
  totalBytes: number;
  /** Why the last download or check failed. */
  error?: ModelFailure;
}

/** A model's state, for views. Replaced at each change. */
export interface KeptModel {
  status: ModelStatus;
  leases: number;
  /** How many leases only keep the model loaded, so that a removal can end them. */
  warmLeases: number;
  isRemoving: boolean;
}

/** Verified model files, which can't be removed until the lease is released. */
export interface ModelLease {
  /** Full paths. The keys are the model's id, "/" and the file's path within the model. */
  files: Record<string, string>;
  release(): void;
}

type State = Readonly<Record<string, KeptModel>>;
/** `unload` is set for holders that only keep a model loaded. */
type Holder = { unload?: () => Promise<void> | void };

/** Closing a loaded model takes less. */
const LONGEST_UNLOAD_MS = 10_000;

/** The model files on the device. Its errors have a code as message, such as "offline_storageFull". */
export class ModelStore implements Watchable<State> {
  readonly catalogue: readonly OfflineModel[];
  /** Whether all models have been looked for. Before that, "missing" means unknown. */
  readonly hasLooked = new Watched(false);
  readonly #shippedFolder: () => Promise<string> | string;
  readonly #files: Files;
  readonly #root: string;
  readonly #verified: VerifiedFiles;
  readonly #state: Watched<State>;
  readonly #holders: ReadonlyMap<string, Set<Holder>>;
  readonly #downloads = new Map<string, AbortController>();

  /** `shippedFolder` gives the folder of the models that are shipped with the app. */
  constructor(
    catalogue: readonly OfflineModel[],
    shippedFolder: () => Promise<string> | string,
    files: Files = deviceFiles,
  ) {
    this.catalogue = catalogue.filter(hasPlainNames);
    this.#shippedFolder = shippedFolder;
    this.#files = files;
    this.#root = `${files.supportFolder}/LinguisticModels`;
    this.#verified = new VerifiedFiles(files);
    this.#holders = new Map(this.catalogue.map(({ id }) => [id, new Set()]));
    this.#state = new Watched<State>(
      Object.fromEntries(
        this.catalogue.map((model) => [
          model.id,
          { status: missing(model), leases: 0, warmLeases: 0, isRemoving: false },
        ]),
      ),
    );
  }

  get = (): State => this.#state.get();
  subscribe = (listener: () => void) => this.#state.subscribe(listener);

  status({ id }: Pick<OfflineModel, "id">): ModelStatus {
    return this.#kept(id).status;
  }

  /** Whether the model is in use. With `countWarmLeases` false, keeping it loaded doesn't count. */
  inUse(id: string, countWarmLeases = true): boolean {
    return isInUse(this.#kept(id), countWarmLeases);
  }

  isRemoving(id: string): boolean {
    return this.#kept(id).isRemoving;
  }

  /** Checks which models are on the device: the given ones, or all. */
  async refresh(ids?: readonly string[]): Promise<void> {
    const failures: unknown[] = [];
    await this.#files.makeFolder(this.#root).catch((error: unknown) => failures.push(error));
    for (const model of this.catalogue) {
      // If the shipped models can't be found, the others are still listed and can be removed.
      if (!ids || ids.includes(model.id))
        await this.#look(model).catch((error: unknown) => failures.push(error));
    }
    if (!ids) this.hasLooked.set(true);
    if (failures.length > 0) throw failures[0];
  }

  /**
   * Verifies the models' files and leases them. A caller that only keeps the models loaded passes `unload`, which a
   * removal calls and waits for.
   */
  async acquire(ids: readonly string[], unload?: Holder["unload"]): Promise<ModelLease> {
    const models = [...new Set(ids)].map((id) => this.#model(id));
    if (models.some(({ id }) => this.isRemoving(id))) throw new Error("offline_modelInUse");
    if (models.some(({ id }) => this.#downloads.has(id))) throw new Error("offline_modelsRequired");
    const holder: Holder = { unload };
    for (const { id } of models) {
      this.#holders.get(id)?.add(holder);
      this.#countLeases(id);
    }
    const release = () => {
      for (const { id } of models) if (this.#holders.get(id)?.delete(holder)) this.#countLeases(id);
    };
    try {
      const found = [];
      for (const model of models) found.push(await this.#verifiedFiles(model));
      return { files: Object.fromEntries(found.flat()), release };
    } catch (error) {
      release();
      throw error;
    }
  }

  /** Resolves at the end of the download, after a failure as well. `status` tells the outcome. */
  async download(id: string): Promise<void> {
    const model = this.#model(id);
    if (model.bundled || this.inUse(id) || this.#downloads.has(id))
      throw new Error("offline_modelInUse");
    const stopping = new AbortController();
    this.#downloads.set(id, stopping);
    this.#setStatus(model, { state: "downloading", downloadedBytes: 0 });
    const end = await this.#fetch(model, stopping.signal).then(
      () => installed(model),
      async (error: unknown): Promise<Partial<ModelStatus>> =>
        stopping.signal.aborted && !isStorageFull(error)
          ? { state: "cancelled" }
          : { state: "failed", error: await this.#failureOf(error, model) },
    );
    this.#downloads.delete(id);
    this.#setStatus(model, { ...this.status(model), ...end });
  }

  cancel(id: string): void {
    this.#downloads.get(id)?.abort();
  }

  async remove(id: string): Promise<void> {
    const model = this.#model(id);
    const holders = this.#holders.get(id) ?? new Set<Holder>();
    if (model.bundled || this.inUse(id, false) || this.#downloads.has(id))
      throw new Error("offline_modelInUse");
    this.#change(id, { isRemoving: true });
    try {
      const unloading = Promise.allSettled([...holders].map(async ({ unload }) => unload?.()));
      await withinLimit(unloading, LONGEST_UNLOAD_MS).catch(() => undefined);
      if (holders.size > 0) throw new Error("offline_modelInUse");
      await this.#files.remove(`${this.#root}/${id}`);
      this.#setStatus(model, missing(model));
    } finally {
      this.#change(id, { isRemoving: false });
    }
  }

  async #look(model: OfflineModel): Promise<void> {
    const before = this.status(model);
    // This check only compares sizes, so it would count a damaged model as installed again.
    const isDamaged = before.error === "offline_integrityFailed" && !model.bundled;
    if (this.#downloads.has(model.id) || isDamaged) return;
    const state = (await this.#isComplete(model)) ? "installed" : "missing";
    const isTold = state === "missing" && ["failed", "cancelled"].includes(before.state);
    // The status may have changed during the check.
    if (this.status(model) !== before || state === before.state || isTold) return;
    this.#setStatus(model, state === "installed" ? installed(model) : missing(model));
  }

  async #isComplete(model: OfflineModel): Promise<boolean> {
    const folder = await this.#folderOf(model);
    if (!model.bundled && !(await this.#files.exists(`${folder}/${MARKER}`))) return false;
    for (const { path, bytes } of model.artifacts)
      if ((await this.#verified.sizeOf(`${folder}/${path}`)) !== bytes) return false;
    return true;
  }

  async #verifiedFiles(model: OfflineModel): Promise<[string, string][]> {
    const folder = await this.#folderOf(model);
    if (!model.bundled && !(await this.#files.exists(`${folder}/${MARKER}`)))
      throw new Error("offline_modelsRequired");
    const found: [string, string][] = [];
    for (const artifact of model.artifacts) {
      const path = `${folder}/${artifact.path}`;
      if (!(await this.#verified.isWhole(path, artifact))) {
        const error = "offline_integrityFailed";
        this.#setStatus(model, { state: "failed", downloadedBytes: 0, error });
        throw new Error(error);
      }
      found.push([`${model.id}/${artifact.path}`, path]);
    }
    return found;
  }

  async #fetch(model: OfflineModel, signal: AbortSignal): Promise<void> {
    model.artifacts.forEach(refuseUnsafe);
    const files = this.#files;
    const folder = await this.#folderOf(model);
    const staging = `${folder}.partial`;
    // Keeps the intact files of a damaged model, so that only the damaged ones are downloaded.
    if ((await files.exists(folder)) && !(await files.exists(staging)))
      await files.move(folder, staging);
    const held: number[] = [];
    for (const { path } of model.artifacts)
      held.push(await this.#verified.sizeOf(`${staging}/${path}`));
    const tell = () => {
      if (!signal.aborted)
        this.#setStatus(model, { state: "downloading", downloadedBytes: sum(held) });
    };
    const free = await files.freeSpace();
    // Files of an interrupted download count as free space.
    if (free !== null && free + sum(held) < 2 * totalBytesOf(model))
      throw new Error("offline_storageFull");
    tell();

    for (const [index, artifact] of model.artifacts.entries()) {
      await fetchArtifact(artifact, `${staging}/${artifact.path}`, {
        files,
        verified: this.#verified,
        signal,
        onProgress: (bytes) => {
          held[index] = bytes;
          tell();
        },
      });
    }
    if (signal.aborted) throw cancelledOnDevice();
    await files.write(`${staging}/${MARKER}`, JSON.stringify({ revision: model.revision }));
    await files.move(staging, folder);
  }

  async #failureOf(error: unknown, model: OfflineModel): Promise<ModelFailure> {
    const failure = failureOf(error);
    if (failure !== "offline_downloadFailed") return failure;
    // On some phones the error for a full storage can't be recognised: its text is in the user's language.
    const free = await this.#files.freeSpace().catch(() => null);
    const { totalBytes, downloadedBytes } = this.status(model);
    return free !== null && free < totalBytes - downloadedBytes ? "offline_storageFull" : failure;
  }

  async #folderOf({ id, revision, bundled }: OfflineModel): Promise<string> {
    return bundled ? `${await this.#shippedFolder()}/${id}` : `${this.#root}/${id}/${revision}`;
  }

  #model(id: string): OfflineModel {
    const model = this.catalogue.find((each) => each.id === id);
    if (!model) throw new Error("offline_modelUnavailable");
    return model;
  }

  #kept(id: string): KeptModel {
    const kept = this.get()[this.#model(id).id];
    if (!kept) throw new Error("offline_modelUnavailable");
    return kept;
  }

  #countLeases(id: string): void {
    const holders = [...(this.#holders.get(id) ?? [])];
    this.#change(id, {
      leases: holders.length,
      warmLeases: holders.filter(({ unload }) => unload).length,
    });
  }

  #setStatus(model: OfflineModel, status: Omit<ModelStatus, "totalBytes">): void {
    this.#change(model.id, { status: { ...status, totalBytes: totalBytesOf(model) } });
  }

  #change(id: string, changes: Partial<KeptModel>): void {
    this.#state.set({ ...this.get(), [id]: { ...this.#kept(id), ...changes } });
  }
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, each) => total + each, 0);

const missing = (model: OfflineModel): ModelStatus => ({
  state: "missing",
  downloadedBytes: 0,
  totalBytes: totalBytesOf(model),
});

const installed = (model: OfflineModel): ModelStatus => ({
  state: "installed",
  downloadedBytes: totalBytesOf(model),
  totalBytes: totalBytesOf(model),
});

/** Like `ModelStore.inUse`, for views that already have the model's state. */
export const isInUse = ({ isRemoving, leases, warmLeases }: KeptModel, countWarmLeases = true) =>
  isRemoving || leases > (countWarmLeases ? 0 : warmLeases);

function failureOf(error: unknown): ModelFailure {
  if (isStorageFull(error)) return "offline_storageFull";
  const message = error instanceof Error ? error.message : "";
  return toldFailures.find((told) => told === message) ?? "offline_downloadFailed";
}
