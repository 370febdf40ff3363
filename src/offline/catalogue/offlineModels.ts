import { EnvironmentConfig, isDevelopmentMode } from "#/services/environment";
import type { ModelId } from "./adapterIds";
import { modelDescriptions } from "./modelDescriptions";
import type { OfflineModel } from "./offlineModel";
import { releasedFiles } from "./releasedFiles";
import { standInModels } from "./standInModels";

type ModelFile = readonly [path: string, bytes: number, sha256: string];

/** Completes the files' addresses. `address` is the folder of the files, by default on the company's own host. */
export function artifactsOf(
  { id, revision }: Pick<OfflineModel, "id" | "revision">,
  files: readonly ModelFile[],
  address = `${EnvironmentConfig.MODEL_DOWNLOAD_URL.replace(/\/$/, "")}/${id}/${revision}`,
) {
  return files.map(([path, bytes, sha256]) => ({ path, url: `${address}/${path}`, bytes, sha256 }));
}

const released = (id: ModelId) => releasedFiles[id];
const standIn = (id: ModelId) => ({
  source: EnvironmentConfig.WEBSITE_URL,
  address: "",
  files: standInModels[id],
});
const filesOf = isDevelopmentMode() ? standIn : released;

/** The models of this build, in the order in which screens list them. */
export const offlineModels: readonly OfflineModel[] = modelDescriptions.map((model) => {
  const { source, address, files } = filesOf(model.id);
  return { ...model, source, artifacts: artifactsOf(model, files, address || undefined) };
});
