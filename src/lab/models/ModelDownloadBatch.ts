import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import type { ModelStore } from "#/offline/store/ModelStore";
import { Watched } from "#/platform/Watched";

interface BatchDownloadProgress {
  /** Models that were downloaded or have failed. */
  completed: number;
  total: number;
  failed: number;
  running: boolean;
}

interface Run {
  isCancelled: boolean;
  /** The model that is being downloaded. */
  activeId?: string;
}

type Store = Pick<ModelStore, "catalogue" | "status" | "inUse" | "download" | "cancel">;

const canDownload = (store: Store, model: OfflineModel): boolean =>
  !model.bundled &&
  !["installed", "downloading"].includes(store.status(model).state) &&
  !store.inUse(model.id);

export const downloadableModels = (store: Store): OfflineModel[] =>
  store.catalogue.filter((model) => canDownload(store, model));

/** Downloads all that is missing, one model after the other. */
export class ModelDownloadBatch {
  /** Nothing before the first batch. */
  readonly progress = new Watched<BatchDownloadProgress | undefined>(undefined);
  readonly #store: Store;
  #run: Run | undefined;

  constructor(store: Store) {
    this.#store = store;
  }

  async download(): Promise<void> {
    const models = downloadableModels(this.#store);
    if (this.#run || models.length === 0) return;
    const run: Run = { isCancelled: false };
    this.#run = run;
    const done = { completed: 0, total: models.length, failed: 0 };
    const tell = (running: boolean) => {
      if (this.#run === run) this.progress.set({ ...done, running });
    };
    tell(true);
    for (const model of models) {
      // Its own button may have started it meanwhile.
      if (canDownload(this.#store, model)) {
        run.activeId = model.id;
        if (!(await this.#succeeds(model)) && !run.isCancelled) done.failed += 1;
        run.activeId = undefined;
      }
      if (run.isCancelled) break;
      done.completed += 1;
      tell(true);
    }
    tell(false);
    if (this.#run === run) this.#run = undefined;
  }

  cancel(): void {
    if (!this.#run) return;
    this.#run.isCancelled = true;
    if (this.#run.activeId) this.#store.cancel(this.#run.activeId);
  }

  /** Cancels the current download without a notice, since the screen is closed. */
  leave = (): void => {
    this.cancel();
    this.#run = undefined;
    this.progress.set(undefined);
  };

  async #succeeds(model: OfflineModel): Promise<boolean> {
    try {
      await this.#store.download(model.id);
      return this.#store.status(model).state !== "failed";
    } catch {
      return false;
    }
  }
}
