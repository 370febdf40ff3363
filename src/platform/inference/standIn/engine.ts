import { files } from "#/platform/files";
import { bundledStandIn, standInBytes } from "../standInBytes";
import type { Inference } from "../types";
import { loadModel } from "./models";

const BUNDLED_FOLDER = `${files.documentsFolder}/BundledModels`;

/** Replaces the phones' native module, with the same calls and errors, but small files and simple rules as models. */
export function createStandInEngine(): Inference {
  const models = new Map<string, Awaited<ReturnType<typeof loadModel>>>();
  /** Ids of the running `open` and `run` calls. */
  const running = new Set<string>();
  let opened = 0;
  let bundled: Promise<string> | undefined;

  return {
    runtimeVersion: 1,
    runtime: "litert",
    open: async (adapterId, modelFiles, optionsText) => {
      const { _openingId: id = adapterId, ...options } = JSON.parse(optionsText);
      running.add(id);
      try {
        const model = await loadModel(adapterId, modelFiles, options, () => running.has(id));
        opened += 1;
        const handle = `${adapterId} ${opened}`;
        models.set(handle, model);
        return handle;
      } finally {
        running.delete(id);
      }
    },
    run: async (handle, requestId, operation, payload) => {
      running.add(requestId);
      // Lets a request be cancelled before it reaches the model.
      await Promise.resolve();
      if (!running.delete(requestId)) throw new Error("offline_cancelled");
      const answer = models.get(handle)?.[operation];
      if (!answer) throw new Error("offline_processingFailed");
      return JSON.stringify(answer(JSON.parse(payload)) ?? null);
    },
    cancel: (handle, requestId) => void running.delete(requestId || handle),
    close: async (handle) => void models.delete(handle),
    bundledModelsPath: () => {
      bundled ??= files
        .write(
          `${BUNDLED_FOLDER}/${bundledStandIn.path}`,
          standInBytes(bundledStandIn.path, bundledStandIn.bytes),
        )
        .then(() => BUNDLED_FOLDER);
      return bundled;
    },
  };
}
