import type { OfflineModel } from "#/offline/catalogue/offlineModel";
import type { Watchable } from "#/state/Watched";

export type ModelFailure =
  | "offline_accessRequired"
  | "offline_integrityFailed"
  | "offline_storageFull"
  | "offline_downloadFailed";

export interface ModelStatus {
  state: "missing" | "downloading" | "installed" | "failed" | "cancelled";
  downloadedBytes: number;
  totalBytes: number;
  /** Why the last download or check failed. */
  error?: ModelFailure;
}

/** One model as views see it; a new record at each change. */
export interface KeptModel {
  status: ModelStatus;
  leases: number;
  /** Those of the leases whose holders let go when asked to. */
  warmLeases: number;
  isRemoving: boolean;
}

/** Verified files that stay where they are until the lease is given back. */
export interface ModelLease {
  /** Full path by model id, "/" and the file's path within the model. */
  files: Record<string, string>;
  release(): void;
}

/** The model files on the device. What fails rejects with an `Error` whose message is an offline code. */
export interface ModelStore extends Watchable<Readonly<Record<string, KeptModel>>> {
  readonly catalogue: readonly OfflineModel[];
  status(model: Pick<OfflineModel, "id">): ModelStatus;
  /** Whether somebody works with the model; holders that only keep it warm can be left out. */
  inUse(modelId: string, countWarmLeases?: boolean): boolean;
  isRemoving(modelId: string): boolean;
  /** Looks again at what lies on the device; at all models when none are named. */
  refresh(modelIds?: readonly string[]): Promise<void>;
  /** A holder that gives `letGo` only keeps the models warm: a removal calls it and waits for it. */
  acquire(modelIds: readonly string[], letGo?: () => Promise<void> | void): Promise<ModelLease>;
  /** Ends when the download does, whatever came of it: the status tells. */
  download(modelId: string): Promise<void>;
  cancel(modelId: string): void;
  remove(modelId: string): Promise<void>;
}
