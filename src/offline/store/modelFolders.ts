import type { OfflineModel } from "#/offline/catalogue/offlineModel";

/** Written last, so that a folder with it holds all files. */
export const MARKER = "installed.json";

const isPlainName = (name: string) => /^[^/\\\0]+$/.test(name) && !/^\.+$/.test(name);

/** Whether all that the model names lies inside a folder of its own. */
export const hasPlainNames = ({ id, revision, artifacts }: OfflineModel): boolean =>
  [id, revision, ...artifacts.flatMap(({ path }) => path.split("/"))].every(isPlainName);

export const totalBytesOf = ({ artifacts }: Pick<OfflineModel, "artifacts">): number =>
  artifacts.reduce((sum, { bytes }) => sum + bytes, 0);
