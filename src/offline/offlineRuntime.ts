import { createOfflineRegistry } from "./adapters/offlineAdapters";
import { OfflineLanguageError } from "./adapters/OfflineLanguageError";
import { offlineModels } from "./catalogue/offlineModels";
import type { AvailabilityResult } from "./contract/availability";
import type { LinguisticPipeline } from "./contract/pipeline";
import { OfflinePipelineExecutor } from "./executor/OfflinePipelineExecutor";
import { getNativeInference } from "./inference/inferenceModule";
import { ModelStore } from "./store/ModelStore";

export const offlineRegistry = createOfflineRegistry();

export const offlineModelStore = new ModelStore(offlineModels, () =>
  getNativeInference().bundledModelsPath(),
);

export const createOfflinePipelineExecutor = (): OfflinePipelineExecutor =>
  new OfflinePipelineExecutor(offlineRegistry, (modelIds) => offlineModelStore.acquire(modelIds));

/** Tells whether the pipeline can run on the device now, and what is missing if not. Never rejects. */
export async function offlineAvailability(
  pipeline: LinguisticPipeline,
): Promise<AvailabilityResult> {
  try {
    getNativeInference();
    const needed = offlineRegistry.models(pipeline);
    if (needed.length > 0) await offlineModelStore.refresh(needed);
    const missing = offlineModelStore.catalogue.filter(
      (model) => needed.includes(model.id) && offlineModelStore.status(model).state !== "installed",
    );
    const available = missing.length === 0;
    return { available, missing, ...(!available && { reason: "offline_modelsRequired" }) };
  } catch (error) {
    return {
      available: false,
      missing: [],
      reason: (error instanceof Error && error.message) || "offline_runtimeUnavailable",
      ...(error instanceof OfflineLanguageError && {
        unsupported: {
          model: error.model.name,
          languages: error.languages,
          speechOutput: error.model.workflows.includes("speech-output"),
        },
      }),
    };
  }
}
