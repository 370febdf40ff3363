import { useMemo } from "react";
import { getOfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import type { ExecutionMode, LabSessionSettings } from "#/offline/contract/labSettings";
import { SOURCE_ATTRIBUTION } from "#/offline/contract/pipeline";
import { offlineUnavailableReason } from "#/offline/inference/inferenceModule";
import { selectModelLoadingState } from "#/offline/modelLoading/modelLoadingSection";
import { offlineModelStore, offlineRegistry } from "#/offline/offlineRuntime";
import { isWebBuild } from "#/platform/target";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/platform/Watched";
import { offlinePipeline } from "../pipelines/conversationPipeline";

export interface ModelLoadingProgress {
  /** Names of models still to be installed. */
  missing: string[];
  ready: number;
  total: number;
  failed: boolean;
  loading: boolean;
}

/** How far the models are that a spoken turn without a network needs. */
export function useModelLoadingProgress(
  settings: LabSessionSettings,
  mode: ExecutionMode,
): ModelLoadingProgress {
  const adapterIds = mode === "offline" && !isWebBuild ? adaptersFor(settings) : [];
  const missing = useMissingModels(adapterIds);
  // Where models can't run, the store never looks for installed ones.
  const isKnown = useWatched(offlineModelStore.hasLooked) || !!offlineUnavailableReason();
  const states = useAppSelector((state) =>
    adapterIds.map((id) => selectModelLoadingState(state, id)).join(),
  ).split(",");
  return {
    missing: isKnown ? missing : [],
    ready: states.filter((state) => state === "ready").length,
    total: adapterIds.length,
    failed: states.includes("failed"),
    loading: states.includes("loading"),
  };
}

function adaptersFor(settings: LabSessionSettings): string[] {
  const { stages } = offlinePipeline(settings, "spoken");
  const adapters = stages.map(({ adapter }) => adapter).filter((id) => id !== SOURCE_ATTRIBUTION);
  return [...new Set([getOfflineAdapterIds().languageTextDetector, ...adapters])];
}

/** Names of the models that these adapters need and that aren't installed. The same list until that changes. */
function useMissingModels(adapterIds: readonly string[]): string[] {
  const missing = useWatched(offlineModelStore, (kept) => {
    const needed = adapterIds.flatMap((id) => offlineRegistry.modelsFor(id));
    return offlineModelStore.catalogue
      .filter(({ id }) => needed.includes(id) && kept[id]?.status.state !== "installed")
      .map(({ name }) => name)
      .join("\n");
  });
  return useMemo(() => (missing ? missing.split("\n") : []), [missing]);
}
