import { createHash } from "node:crypto";
import { existsSync, createReadStream } from "node:fs";
import { fileURLToPath } from "node:url";
import { reactModule } from "../machine/modules";
import { folders, kept } from "../machine/phone";

/** The files that are excluded from iCloud backups. */
export const notBackedUp = kept("notBackedUp", () => new Set<string>());

async function digest(path: string, algorithm: string): Promise<string> {
  if (!existsSync(path))
    throw Object.assign(new Error(`No such file '${path}'`), { code: "ENOENT" });
  const hash = createHash(algorithm);
  for await (const part of createReadStream(path)) hash.update(part);
  return hash.digest("hex");
}

reactModule("ReactNativeBlobUtil", () => ({
  addListener: () => {},
  removeListeners: () => {},
  getConstants: () => ({ DocumentDir: folders.documents, CacheDir: folders.cache }),
  fetchBlob: () => {},
  fetchBlobForm: () => {},
  hash: digest,
  excludeFromBackupKey: async (url: string) => void notBackedUp.add(fileURLToPath(url)),
}));
