/*
 * Implements the app's file operations for browsers on top of the file shelf. Each path from a
 * caller passes through `checkedPath` first, so a relative path or one with ".." rejects before
 * the shelf is touched. A write or a plain download goes into an incoming file, whereas a resumed
 * download grows the target itself.
 */
import { digestInBlocks } from "./digest";
import { download } from "./download";
import * as shelf from "./fileShelf";
import { checkedPath } from "./paths";
import type { Files } from "./types";

export { DownloadError, isStorageFull } from "./DownloadError";

async function read(path: string, range?: { start: number; end: number }) {
  return shelf.read(checkedPath(path), range?.start, range?.end);
}

async function size(path: string) {
  return shelf.sizeOf(checkedPath(path));
}

export const files = {
  documentsFolder: "/documents",
  supportFolder: "/support",
  cacheFolder: "/cache",
  temporaryFolder: "/temporary",
  exists: async (path) => shelf.exists(checkedPath(path)),
  makeFolder: async (path) => shelf.makeFolder(checkedPath(path)),
  read,
  readText: async (path) => new TextDecoder().decode(await read(path)),
  forForm: async (path, name, type) => new File([await read(path)], name, { type }),
  write: async (path, content) => {
    const file = await shelf.openIncoming(checkedPath(path));
    try {
      await file.write(typeof content === "string" ? new TextEncoder().encode(content) : content);
      await file.finish();
    } catch (error) {
      // A failure to discard is swallowed, so the caller gets the error that broke the write and
      // not a second one.
      await file.discard().catch(() => undefined);
      throw error;
    }
  },
  move: async (from, to) => shelf.move(checkedPath(from), checkedPath(to)),
  remove: async (path) => shelf.remove(checkedPath(path)),
  list: async (path) => shelf.list(checkedPath(path)),
  size,
  stamp: async (path) => shelf.stampOf(checkedPath(path)),
  freeSpace: async () => {
    const { quota, usage } = (await navigator.storage?.estimate()) ?? {};
    // A missing usage counts as 0: a quota of 1000 without a usage gives 1000. Without a quota
    // nothing can be computed, hence null.
    return quota === undefined ? null : quota - (usage ?? 0);
  },
  // Passes on a reader for byte ranges instead of the content, so a large file needn't be in
  // memory as a whole.
  sha256: async (path) =>
    digestInBlocks(await size(path), (start, end) => read(path, { start, end })),
  download: async (url, path, options = {}) => {
    const target = checkedPath(path);
    return download(
      url,
      options.resume
        ? {
            heldBytes: (await shelf.exists(target)) ? await shelf.sizeOf(target) : 0,
            open: (keptBytes) => shelf.openGrowing(target, keptBytes),
          }
        : { heldBytes: 0, open: () => shelf.openIncoming(target) },
      options,
      (address, init) => fetch(address, init),
    );
  },
} satisfies Files;
