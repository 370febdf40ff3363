import type { OfflineModel } from "#/offline/catalogue/offlineModel";

/** Written last, so a folder that contains it is complete. */
export const MARKER = "installed.json";

const isPlainName = (name: string) => /^[^/\\\0]+$/.test(name) && !/^\.+$/.test(name);

/** Whether all paths of the model stay inside its folder. */
export const hasPlainNames = ({ id, revision, artifacts }: OfflineModel): boolean =>
  [id, revision, ...artifacts.flatMap(({ path }) => path.split("/"))].every(isPlainName);

export const totalBytesOf = ({ artifacts }: Pick<OfflineModel, "artifacts">): number =>
  artifacts.reduce((sum, { bytes }) => sum + bytes, 0);
