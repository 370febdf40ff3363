import { EnvironmentConfig } from "#/services/environment";
import type { OfflineModel } from "./offlineModel";
import { releaseModels } from "./releaseModels";

/** Files named by a relative address lie with the app's own models. */
export function withFullAddresses(models: readonly OfflineModel[], base: string): OfflineModel[] {
  const folder = base.replace(/\/$/, "");
  return models.map((model) => ({
    ...model,
    artifacts: model.artifacts.map((artifact) => ({
      ...artifact,
      url: artifact.url.startsWith("https://") ? artifact.url : `${folder}/${artifact.url}`,
    })),
  }));
}

export const offlineModels: readonly OfflineModel[] = withFullAddresses(
  releaseModels,
  EnvironmentConfig.MODEL_DOWNLOAD_URL,
);
