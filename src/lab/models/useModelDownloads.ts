import { useEffect, useState } from "react";
import { offlineModelStore } from "#/offline/offlineRuntime";
import { useWatched } from "#/platform/Watched";
import { downloadableModels, ModelDownloadBatch } from "./ModelDownloadBatch";

/** Downloads all missing models for as long as the screen is open and `isEnabled`. */
export function useModelDownloads(isEnabled: boolean) {
  const [batch] = useState(() => new ModelDownloadBatch(offlineModelStore));
  useEffect(() => batch.leave, [batch, isEnabled]);
  return {
    download: () => {
      if (isEnabled) void batch.download();
    },
    cancel: () => batch.cancel(),
    progress: useWatched(batch.progress),
    count: useWatched(offlineModelStore, () => downloadableModels(offlineModelStore).length),
  };
}
