/*
 * Keeps files and folders in IndexedDB. A read looks up the path's entry for its id and size, then
 * walks the pieces stored under that id. Changes to entries and pieces go through `change`, which
 * runs them in one transaction, so a step that throws undoes the earlier ones. `openIncoming`
 * stores pieces under an id that no entry names until `finish`, while `openGrowing` appends to the
 * visible file.
 */
import type { DBSchema, IDBPDatabase, IDBPTransaction } from "idb";
import { randomId } from "#/platform/crypto";
import { joinBytes } from "#/platform/pcm/frames";
import { browserDatabase } from "#/platform/storage/browserDatabase";
import type { IncomingFile } from "./download";
import { nameOf, parentOf } from "./paths";
import type { FileEntry } from "./types";

// A file's content is stored in pieces under a random id, and an entry maps its path to that id. So writing, replacing
// and moving a file are atomic.
type Entry = { folder: true } | { folder: false; id: string; size: number };

interface Schema extends DBSchema {
  entries: { key: string; value: Entry };
  /**
   * The key is the file's id and the offset of the piece's first byte, so the pieces of a file
   * sort in reading order.
   */
  pieces: { key: [string, number]; value: Uint8Array<ArrayBuffer> };
  /** Files that are still being written, with the time of their last piece. */
  incoming: { key: string; value: number };
}

type Change = IDBPTransaction<Schema, ("entries" | "pieces" | "incoming")[], "readwrite">;

/** The browser copies each piece at once; larger ones would block the screen. */
const PIECE_BYTES = 128 * 1024;
/**
 * Counted from the last piece and not from the start, so a slow download is kept as long as pieces
 * arrive.
 */
const ABANDONED_AFTER_MS = 24 * 60 * 60 * 1000;

const database = browserDatabase<Schema>(
  "lumaro-files",
  (db) => {
    // None of the stores has a key path, so each `put` must pass the key after the value.
    db.createObjectStore("entries");
    db.createObjectStore("pieces");
    db.createObjectStore("incoming");
  },
  (db) => void change(db, clearAbandoned).catch(() => undefined),
);

/**
 * `work` may only await requests of this transaction: IndexedDB commits a transaction that has
 * nothing left to do, and later requests on it fail.
 */
async function change<T>(db: IDBPDatabase<Schema>, work: (all: Change) => Promise<T>): Promise<T> {
  const all = db.transaction(["entries", "pieces", "incoming"], "readwrite");
  try {
    const result = await work(all);
    // A write can still fail while committing, for example when the quota is exceeded, so success
    // is certain only after this.
    await all.done;
    return result;
  } catch (error) {
    // Aborting rejects `done` too, which would otherwise surface as an unhandled rejection.
    all.done.catch(() => undefined);
    try {
      all.abort();
    } catch {
      // The error has already aborted the transaction.
    }
    throw error;
  }
}

/**
 * Array keys compare element by element, so this spans every offset of one id.
 */
const piecesOf = (id: string) => IDBKeyRange.bound([id, 0], [id, Infinity]);
/**
 * "0" is the character right after "/", so the open range holds just the keys that begin with the
 * path and a slash. For `/a/en` that includes `/a/en/one`, but neither `/a/en` itself nor
 * `/a/en-GB/two`.
 */
const insideOf = (path: string) => IDBKeyRange.bound(`${path}/`, `${path}0`, true, true);

async function clearAbandoned(all: Change): Promise<void> {
  const incoming = all.objectStore("incoming");
  for (const id of await incoming.getAllKeys()) {
    if (Date.now() - ((await incoming.get(id)) ?? 0) < ABANDONED_AFTER_MS) continue;
    await all.objectStore("pieces").delete(piecesOf(id));
    await incoming.delete(id);
  }
}

/**
 * Walks upwards and stops at the first folder that exists, because its own parents were made along
 * with it. For `/a/b/c` with `/a` present it adds `/a/b/c`, then `/a/b`.
 */
async function makeFolders(all: Change, path: string): Promise<void> {
  for (let folder = path; folder !== ""; folder = parentOf(folder)) {
    const entry = await all.objectStore("entries").get(folder);
    if (entry?.folder) return;
    if (entry) throw new Error("A file stands where a folder is wanted");
    await all.objectStore("entries").put({ folder: true }, folder);
  }
}

async function deleteTree(all: Change, path: string): Promise<void> {
  const entries = all.objectStore("entries");
  for (const key of [path, ...(await entries.getAllKeys(insideOf(path)))]) {
    const entry = await entries.get(key);
    // Only the entry knows the id, so once it is gone the pieces could no longer be found.
    if (entry && !entry.folder) await all.objectStore("pieces").delete(piecesOf(entry.id));
    await entries.delete(key);
  }
}

async function fileEntry(path: string) {
  const entry = await (await database()).get("entries", path);
  if (!entry || entry.folder) throw new Error("No such file");
  return entry;
}

export async function exists(path: string): Promise<boolean> {
  return (await (await database()).get("entries", path)) !== undefined;
}

export async function makeFolder(path: string): Promise<void> {
  await change(await database(), (all) => makeFolders(all, path));
}

/** Changes with every write: a file either grows, or gets a new id. */
export async function stampOf(path: string): Promise<string> {
  const { id, size } = await fileEntry(path);
  return `${id}:${size}`;
}

export async function sizeOf(path: string): Promise<number> {
  return (await fileEntry(path)).size;
}

/**
 * `end` is exclusive and cut to the file's size. A range that starts at or after the end gives an
 * empty array.
 */
export async function read(
  path: string,
  start = 0,
  end = Infinity,
): Promise<Uint8Array<ArrayBuffer>> {
  const { id, size } = await fileEntry(path);
  const last = Math.min(end, size);
  const bytes = new Uint8Array(Math.max(0, last - start));
  if (bytes.length === 0) return bytes;
  const { store } = (await database()).transaction("pieces");
  // Appending leaves pieces of uneven length, so the piece that holds `start` can't be calculated.
  // This searches backwards for the last one that begins at or before it: with pieces at 0 and
  // 131072, a `start` of 140000 finds 131072.
  const first = await store.openKeyCursor(IDBKeyRange.bound([id, 0], [id, start]), "prev");
  const range = IDBKeyRange.bound(first?.key ?? [id, start], [id, last], false, true);
  for (let piece = await store.openCursor(range); piece; piece = await piece.continue()) {
    const offset = piece.key[1];
    // Cuts the piece to the wanted range. Reading 140000 to 150000 from the piece at 131072 takes
    // its bytes 8928 to 18928 and puts them at 0 in the result.
    const part = piece.value.subarray(Math.max(0, start - offset), Math.max(0, last - offset));
    if (part.length > 0) bytes.set(part, Math.max(0, offset - start));
  }
  return bytes;
}

export async function list(path: string): Promise<FileEntry[]> {
  const db = await database();
  const { store } = db.transaction("entries");
  if (!(await store.get(path))?.folder) throw new Error("No such folder");
  const found: FileEntry[] = [];
  for (let entry = await store.openCursor(insideOf(path)); entry; entry = await entry.continue()) {
    // The range also holds everything deeper down, so only direct children are kept.
    if (parentOf(entry.key) === path)
      found.push({ path: entry.key, name: nameOf(entry.key), isFolder: entry.value.folder });
  }
  return found;
}

export async function remove(path: string): Promise<void> {
  await change(await database(), (all) => deleteTree(all, path));
}

export async function move(from: string, to: string): Promise<void> {
  if (from === to) return;
  // The loop below deletes `from` itself, which would leave the target without its parent folder.
  // The slash in the test still allows `/a/en` to become `/a/en-GB`.
  if (to.startsWith(`${from}/`)) throw new Error("A folder can't be moved into itself");
  await change(await database(), async (all) => {
    const entries = all.objectStore("entries");
    const moved = await entries.get(from);
    if (!moved) throw new Error("No such file");
    await deleteTree(all, to);
    await makeFolders(all, parentOf(to));
    for (const key of [from, ...(await entries.getAllKeys(insideOf(from)))]) {
      const entry = await entries.get(key);
      // Only the key changes and the pieces stay under their id, so moving costs the same for
      // large and small files. Moving `/a/en` to `/b` turns `/a/en/one` into `/b/one`.
      if (entry) await entries.put(entry, to + key.slice(from.length));
      await entries.delete(key);
    }
  });
}

/**
 * Creates the file if there is none, even for empty bytes. Pieces and size change in one
 * transaction, so the size never counts bytes that aren't stored.
 */
export async function append(path: string, bytes: Uint8Array): Promise<void> {
  await change(await database(), async (all) => {
    const found = await all.objectStore("entries").get(path);
    if (found?.folder) throw new Error("A folder stands where a file is wanted");
    if (!found) await makeFolders(all, parentOf(path));
    const { id, size } = found ?? { id: randomId(), size: 0 };
    await putPieces(all, id, size, bytes);
    await all.objectStore("entries").put({ folder: false, id, size: size + bytes.length }, path);
  });
}

/**
 * 300000 bytes at offset 1000 become pieces at 1000, 132072 and 263144, the last with 37856 bytes.
 */
async function putPieces(
  all: Change,
  id: string,
  offset: number,
  bytes: Uint8Array,
): Promise<void> {
  for (let start = 0; start < bytes.length; start += PIECE_BYTES) {
    // The copy has a buffer of its own. Storing the `subarray` itself would clone the whole buffer
    // behind it with each piece.
    await all
      .objectStore("pieces")
      .put(new Uint8Array(bytes.subarray(start, start + PIECE_BYTES)), [id, offset + start]);
  }
}

/** Gathers bytes until they fill a piece: a transaction for each packet would slow a download down. */
function inPieces(store: (bytes: Uint8Array) => Promise<void>) {
  let waiting: Uint8Array[] = [];
  let waitingBytes = 0;
  const flush = async () => {
    const bytes = joinBytes(waiting);
    waiting = [];
    waitingBytes = 0;
    await store(bytes);
  };
  const write = async (bytes: Uint8Array) => {
    waiting.push(bytes);
    waitingBytes += bytes.length;
    // A batch can exceed one piece: 100 KiB waiting plus 60 KiB arriving are stored together, and
    // `putPieces` cuts them into 128 and 32 KiB.
    if (waitingBytes >= PIECE_BYTES) await flush();
  };
  return { write, flush };
}

export async function openIncoming(path: string): Promise<IncomingFile> {
  const db = await database();
  const id = randomId();
  let size = 0;
  // Registered before the first piece, so that `clearAbandoned` can find the pieces if the page is
  // closed midway.
  await db.put("incoming", Date.now(), id);
  const { write, flush } = inPieces(async (bytes) => {
    await change(db, async (all) => {
      await putPieces(all, id, size, bytes);
      await all.objectStore("incoming").put(Date.now(), id);
    });
    // The size is the offset of the next piece and ends up in the entry, so it grows only after
    // the transaction succeeded.
    size += bytes.length;
  });

  return {
    write,
    finish: async () => {
      await flush();
      await change(db, async (all) => {
        if ((await all.objectStore("entries").get(path))?.folder)
          throw new Error("A folder stands where a file is wanted");
        // The old content goes in the same transaction that names the new one, so until then the
        // path still gives the old file.
        await deleteTree(all, path);
        await makeFolders(all, parentOf(path));
        await all.objectStore("entries").put({ folder: false, id, size }, path);
        // If the id stayed here, `clearAbandoned` would later delete the pieces of the finished
        // file.
        await all.objectStore("incoming").delete(id);
      });
    },
    discard: async () =>
      change(db, async (all) => {
        await all.objectStore("pieces").delete(piecesOf(id));
        await all.objectStore("incoming").delete(id);
      }),
  };
}

/** Appends bytes to the file as they arrive, so that the download can be resumed. */
export async function openGrowing(path: string, keptBytes: number): Promise<IncomingFile> {
  if (keptBytes === 0) await remove(path);
  const { write, flush } = inPieces((bytes) => append(path, bytes));
  // Discarding flushes as well, so the bytes that don't fill a piece yet are kept for resuming.
  return { write, finish: flush, discard: flush };
}
