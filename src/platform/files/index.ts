import { requireOptionalNativeModule } from "expo";
import { Directory, File, type FileHandle, FileMode, Paths } from "expo-file-system";
import blobs from "react-native-blob-util";
import { fetchStreamed } from "#/platform/streamedResponses";
import { randomId } from "#/platform/crypto";
import { target } from "#/platform/target";
import { download, type IncomingFile } from "./download";
import { checkedPath, nameOf, parentOf } from "./paths";
import type { Files } from "./types";

export { DownloadError, isStorageFull } from "./DownloadError";

const modelFiles = requireOptionalNativeModule<{ sha256?(path: string): Promise<string> }>(
  "LinguisticModelFiles",
);

function uriOf(path: string): string {
  return `file://${checkedPath(path).split("/").map(encodeURIComponent).join("/")}`;
}

/** Excludes the folder from backups: its files can be downloaded again, and some hold what patients said. */
async function keepOutOfBackups(path: string): Promise<void> {
  if (target !== "ios") return;
  const address = uriOf(path).replace("file://", "");
  await blobs.ios.excludeFromBackupKey(address).catch(() => undefined);
}

function pathOf(uri: string): string {
  return decodeURIComponent(uri.replace(/^file:\/\//, "")).replace(/\/+$/, "");
}

// The web type check sees the package's browser types, which lack these members.
type StoredFile = File & {
  exists: boolean;
  size: number;
  lastModified: number | null;
  create(): void;
  delete(): void;
  open(mode: FileMode): FileHandle;
  move(to: File, options: { overwrite: boolean }): Promise<void>;
  bytes(): Promise<Uint8Array<ArrayBuffer>>;
  text(): Promise<string>;
};
type StoredFolder = Directory & {
  uri: string;
  exists: boolean;
  create(options: { intermediates: boolean; idempotent: boolean }): void;
  delete(): void;
  move(to: Directory): Promise<void>;
  listAsRecords(): { uri: string; isDirectory: boolean }[];
};

const fileAt = (path: string) => new File(uriOf(path)) as StoredFile;
const folderAt = (path: string) => new Directory(uriOf(path)) as StoredFolder;

const documentsFolder = pathOf((Paths.document as StoredFolder).uri);
const cacheFolder = pathOf((Paths.cache as StoredFolder).uri);
const supportFolder =
  target === "ios" ? `${parentOf(cacheFolder)}/Application Support` : documentsFolder;
const incomingFolder = `${cacheFolder}/incoming`;

const makeFolder = (path: string) =>
  folderAt(path).create({ intermediates: true, idempotent: true });

let incomingIsClean = false;

/** Creates a temporary file to write to. The first call deletes what an interrupted run left behind. */
function newIncomingFile(): StoredFile {
  if (!incomingIsClean && folderAt(incomingFolder).exists) folderAt(incomingFolder).delete();
  incomingIsClean = true;
  makeFolder(incomingFolder);
  const file = fileAt(`${incomingFolder}/${randomId()}`);
  file.create();
  return file;
}

async function putInPlace(file: StoredFile, path: string): Promise<void> {
  makeFolder(parentOf(checkedPath(path)));
  await file.move(fileAt(path), { overwrite: true });
}

async function openIncoming(path: string): Promise<IncomingFile> {
  const file = newIncomingFile();
  const handle = file.open(FileMode.WriteOnly);
  return {
    write: (bytes) => handle.writeBytes(bytes),
    finish: async () => {
      handle.close();
      await putInPlace(file, path);
    },
    discard: async () => {
      handle.close();
      file.delete();
    },
  };
}

/** Appends bytes to the file as they arrive, so that the download can be resumed. */
async function openGrowing(path: string, keptBytes: number): Promise<IncomingFile> {
  const file = fileAt(path);
  if (keptBytes === 0) {
    if (file.exists) file.delete();
    makeFolder(parentOf(checkedPath(path)));
    file.create();
  }
  const handle = file.open(FileMode.Append);
  const close = async () => handle.close();
  return { write: (bytes) => handle.writeBytes(bytes), finish: close, discard: close };
}

function readRange(path: string, start: number, end: number): Uint8Array<ArrayBuffer> {
  const handle = fileAt(path).open(FileMode.ReadOnly);
  try {
    handle.offset = start;
    return handle.readBytes(Math.max(0, end - start));
  } finally {
    handle.close();
  }
}

export const files = {
  documentsFolder,
  supportFolder,
  cacheFolder,
  temporaryFolder: `${cacheFolder}/temporary`,
  // Not `Paths.info`: on iOS 16 it finds no path with a space.
  exists: async (path) => fileAt(path).exists || folderAt(path).exists,
  makeFolder: async (path) => {
    makeFolder(path);
    // Not awaited: it may have to wait until a large model has been hashed.
    void keepOutOfBackups(path);
  },
  read: async (path, range?: { start: number; end: number }) =>
    range ? readRange(path, range.start, range.end) : fileAt(path).bytes(),
  readText: async (path) => fileAt(path).text(),
  // React Native reads the file while it sends the form.
  forForm: async (path, name, type) => ({ uri: uriOf(path), name, type }) as unknown as Blob,
  write: async (path, content) => {
    const incoming = await openIncoming(path);
    try {
      // Not the file's own `write`: on a full Android device it writes only a part, without an error.
      await incoming.write(
        typeof content === "string" ? new TextEncoder().encode(content) : content,
      );
    } catch (error) {
      await incoming.discard();
      throw error;
    }
    await incoming.finish();
  },
  move: async (from, to) => {
    if (!folderAt(from).exists) return putInPlace(fileAt(from), to);
    if (folderAt(to).exists) folderAt(to).delete();
    makeFolder(parentOf(checkedPath(to)));
    await folderAt(from).move(folderAt(to));
  },
  remove: async (path) => {
    for (const entry of [fileAt(path), folderAt(path)]) if (entry.exists) entry.delete();
  },
  list: async (path) =>
    folderAt(path)
      .listAsRecords()
      .map(({ uri, isDirectory }) => ({
        path: pathOf(uri),
        name: nameOf(pathOf(uri)),
        isFolder: isDirectory,
      })),
  size: async (path) => {
    if (!fileAt(path).exists) throw new Error("No such file");
    return fileAt(path).size;
  },
  stamp: async (path) => {
    const { lastModified, size } = fileAt(path);
    return lastModified ? `${lastModified}:${size}` : null;
  },
  freeSpace: async () => Paths.availableDiskSpace,
  // Hashed natively: JavaScript would take minutes for a large model.
  sha256: async (path) =>
    modelFiles?.sha256?.(checkedPath(path)) ?? blobs.fs.hash(checkedPath(path), "sha256"),
  download: async (url, path, options = {}) => {
    checkedPath(path);
    return download(
      url,
      options.resume
        ? {
            heldBytes: fileAt(path).exists ? fileAt(path).size : 0,
            open: (keptBytes) => openGrowing(path, keptBytes),
          }
        : { heldBytes: 0, open: () => openIncoming(path) },
      options,
      fetchStreamed,
    );
  },
} satisfies Files;
