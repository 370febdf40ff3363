// expo-file-system on a real disk.
import * as fs from "node:fs";
import path from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { request } from "../machine/http";
import { appProcess, expoModule } from "../machine/modules";
import { folders, isIos } from "../machine/phone";
import { diskSpace } from "./ExpoSQLite";

type Options = {
  intermediates?: boolean;
  overwrite?: boolean;
  idempotent?: boolean;
  append?: boolean;
};

const refuse = (message: string): never => {
  throw Object.assign(new Error(message), { code: "ERR_FILE_SYSTEM" });
};

/** The number of bytes that the disk accepts at once. It rejects a write only when it is completely full. */
function takeRoom(bytes: Uint8Array): number {
  // With room for 4 bytes, a write of 10 takes 4 and the next call is refused. An empty write
  // passes even on a full disk.
  const taken = Math.min(bytes.byteLength, diskSpace.bytesForFiles);
  if (taken === 0 && bytes.byteLength > 0) refuse("write failed: ENOSPC (No space left on device)");
  // Room only shrinks here: deleting a file doesn't give it back. Infinity stays Infinity.
  diskSpace.bytesForFiles -= taken;
  return taken;
}
const pathOf = (uri: string) => fileURLToPath(/^\w+:/.test(uri) ? uri : `file://${uri}`);
/**
 * Gives undefined for a missing file, where statSync would otherwise throw.
 */
const statOf = (file: string) => fs.statSync(file, { throwIfNoEntry: false });

/** Up to iOS 16 a path with a blank isn't converted to an address, so nothing is found there. */
const canBeAsked = (file: string) => !isIos || !file.includes(" ");

/**
 * The writing modes use "r+", which neither empties nor creates a file. Even "wa" avoids Node's
 * append mode, because Linux ignores the position of a write there.
 */
const flags = { r: "r", rw: "r+", w: "r+", wa: "r+", wt: "r+" };

expoModule("FileSystem", () => {
  abstract class Entry extends expo.SharedObject {
    path: string;
    constructor(uri: string) {
      super();
      // Removes trailing slashes but keeps a lone "/", so "/a/b/" and "/a/b" are the same entry.
      // `uri` adds the slash again for folders.
      this.path = pathOf(uri).replace(/(?<=.)\/+$/, "");
    }
    abstract readonly isFolder: boolean;
    validatePath(): void {}

    get uri(): string {
      return pathToFileURL(this.path).href + (this.isFolder ? "/" : "");
    }
    get exists(): boolean {
      // False for a missing path and also for one of the other kind, so a file object on a
      // folder's path doesn't exist.
      return statOf(this.path)?.isDirectory() === this.isFolder;
    }
    protected checkKind(): void {
      const found = statOf(this.path);
      // A missing path passes. The message names the kind that was found, which is the opposite of
      // this entry's own.
      if (found && found.isDirectory() !== this.isFolder)
        refuse(
          `A ${this.isFolder ? "file" : "folder"} with the same name already exists in the location`,
        );
    }
    delete(): void {
      if (!statOf(this.path)) refuse("Unable to delete file or directory: path does not exist");
      fs.rmSync(this.path, { recursive: true });
    }

    /**
     * Finds the final path of a copy or move. An existing folder receives the entry under its own
     * name: "/a/x.txt" to "/b" gives "/b/x.txt". A folder sent to a missing folder takes that path
     * itself, as a rename would.
     */
    private target(to: Entry): string {
      if (to.isFolder) {
        const inside = path.join(to.path, path.basename(this.path));
        if (to.exists) return inside;
        if (!this.isFolder) return isIos ? inside : refuse("The destination path does not exist");
      } else if (this.isFolder) refuse("Unable to copy or move a folder to a file");
      if (!fs.existsSync(path.dirname(to.path))) refuse("The destination path does not exist");
      return to.path;
    }
    private clear(target: string, { overwrite = false }: Options): void {
      if (!fs.existsSync(target)) return;
      if (!overwrite) refuse("Destination already exists");
      fs.rmSync(target, { recursive: true });
    }
    moveSync(to: Entry, options: Options = {}): void {
      const target = this.target(to);
      // Checked before `clear`, so that a move without a source can't delete what is at the
      // destination.
      if (!fs.existsSync(this.path)) refuse("The file does not exist");
      this.clear(target, options);
      fs.renameSync(this.path, target);
      // After a move this object stands for the file at its new place. A copy leaves the path
      // alone.
      this.path = target;
    }
    copySync(to: Entry, options: Options = {}): void {
      const target = this.target(to);
      this.clear(target, options);
      fs.cpSync(this.path, target, { recursive: true });
    }
    /**
     * Being async, it turns the errors of the synchronous variant into rejections.
     */
    async move(to: Entry, options?: Options): Promise<void> {
      this.moveSync(to, options);
    }
    async copy(to: Entry, options?: Options): Promise<void> {
      this.copySync(to, options);
    }
  }

  class FileHandle extends expo.SharedObject {
    /**
     * Null once the handle is closed.
     */
    private descriptor: number | null;
    /**
     * The handle keeps its own position and passes it to each read and write, so the descriptor's
     * position in the system isn't used.
     */
    private position: number;
    constructor(
      file: string,
      private readonly mode: keyof typeof flags,
    ) {
      super();
      // Android creates a missing file when it is opened for writing.
      if (!isIos && mode !== "r" && !fs.existsSync(file)) fs.writeFileSync(file, "");
      this.descriptor = fs.openSync(file, flags[mode]);
      // "wt" empties the file here, since its flag leaves the content in place.
      if (mode === "wt") fs.ftruncateSync(this.descriptor);
      // "wa" begins at the end of the file, every other mode at 0.
      this.position = mode === "wa" ? fs.fstatSync(this.descriptor).size : 0;
      // Does no harm if the app has closed the handle before, because `close` can be called
      // repeatedly.
      appProcess().onEnd(() => this.close());
    }
    private get opened(): number {
      return (
        this.descriptor ?? refuse("Unable to read from a file handle: 'file handle is closed'")
      );
    }
    readBytes(length: number): Uint8Array {
      const file = this.opened;
      // Matches "w", "wa" and "wt", but not "rw", which begins with "r".
      if (this.mode.startsWith("w")) refuse("Cannot read. File opened in write-only mode.");
      // Limits the length to what is left: in a file of 10 bytes at position 8, a request for 5
      // gives 2. A position beyond the end gives an empty array and not a negative length.
      const wanted = Math.max(0, Math.min(length, fs.fstatSync(file).size - this.position));
      const bytes = new Uint8Array(wanted);
      this.position += fs.readSync(file, bytes, 0, wanted, this.position);
      return bytes;
    }
    writeBytes(bytes: Uint8Array): void {
      const file = this.opened;
      if (this.mode === "r") refuse("Cannot write. File opened in read-only mode.");
      // Continues until all bytes are written or the disk refuses. With 10 bytes and room for 6,
      // the first pass writes 6 and the second throws, so those 6 stay in the file and the
      // position has moved.
      for (let at = 0; at < bytes.byteLength;) {
        const taken = takeRoom(bytes.subarray(at));
        fs.writeSync(file, bytes, at, taken, this.position);
        this.position += taken;
        at += taken;
      }
    }
    close(): void {
      if (this.descriptor !== null) fs.closeSync(this.descriptor);
      this.descriptor = null;
    }
    get offset(): number | null {
      return this.descriptor === null ? null : this.position;
    }
    set offset(offset: number) {
      this.position = offset;
    }
    get size(): number | null {
      return this.descriptor === null ? null : fs.fstatSync(this.descriptor).size;
    }
  }

  class FileSystemFile extends Entry {
    readonly isFolder = false;
    create({ intermediates, overwrite }: Options = {}): void {
      // Comes first so that `overwrite` can't apply to a folder at this path.
      this.checkKind();
      if (!overwrite && fs.existsSync(this.path))
        refuse("Unable to create file or directory: it already exists");
      if (intermediates) fs.mkdirSync(path.dirname(this.path), { recursive: true });
      // iOS creates nothing if the folder is missing, and reports no error.
      if (isIos && !fs.existsSync(path.dirname(this.path))) return;
      // With `overwrite` this also empties an existing file.
      fs.writeFileSync(this.path, "");
    }
    /**
     * On Android 10 bytes with room for 4 leave a file of 4 bytes and no error. Only a disk
     * without any room throws. Strings, and all content on iOS, don't use up `bytesForFiles`.
     */
    write(content: string | Uint8Array, { append = false }: Options = {}): void {
      this.checkKind();
      // Android doesn't check how many bytes were written.
      const written =
        isIos || typeof content === "string" ? content : content.subarray(0, takeRoom(content));
      fs.writeFileSync(this.path, written, { flag: append ? "a" : "w" });
    }
    open(mode: keyof typeof flags = "rw"): FileHandle {
      return new FileHandle(this.path, mode);
    }
    bytesSync(): Uint8Array {
      this.checkKind();
      // Copies the content into a plain Uint8Array, so the caller doesn't get Node's Buffer.
      return new Uint8Array(fs.readFileSync(this.path));
    }
    textSync(): string {
      return Buffer.from(this.bytesSync()).toString("utf8");
    }
    base64Sync(): string {
      return Buffer.from(this.bytesSync()).toString("base64");
    }
    async bytes() {
      return this.bytesSync();
    }
    async text() {
      return this.textSync();
    }
    async base64() {
      return this.base64Sync();
    }
    get size(): number | null {
      return statOf(this.path)?.size ?? null;
    }
    get lastModified(): number | null {
      const found = statOf(this.path);
      // Java's value for a missing file.
      return found ? Math.trunc(found.mtimeMs) : isIos ? null : 0;
    }
    get modificationTime(): number | null {
      return this.lastModified;
    }
  }

  class FileSystemDirectory extends Entry {
    readonly isFolder = true;
    create({ intermediates, overwrite, idempotent }: Options = {}): void {
      this.checkKind();
      // Tested before `overwrite`, so an existing folder is left as it is and counts as success.
      if (this.exists && idempotent) return;
      if (this.exists && !overwrite)
        refuse("Unable to create file or directory: it already exists");
      try {
        // Without `intermediates` a missing parent folder makes this throw, and the catch gives
        // the error this module's code.
        fs.mkdirSync(this.path, { recursive: intermediates ?? false });
      } catch (error) {
        refuse(`Unable to create file or directory: ${String(error)}`);
      }
    }
    listAsRecords(): { isDirectory: boolean; uri: string }[] {
      this.checkKind();
      // A file at this path was already refused above, so here the folder is missing.
      if (!this.exists) return isIos ? refuse(`The folder doesn’t exist.`) : [];
      return fs.readdirSync(this.path, { withFileTypes: true }).map((entry) => ({
        isDirectory: entry.isDirectory(),
        uri:
          pathToFileURL(path.join(this.path, entry.name)).href + (entry.isDirectory() ? "/" : ""),
      }));
    }
  }

  /** Downloads without the system's cache. */
  class FileSystemDownloadTask extends expo.SharedObject {
    private stop = () => {};
    /**
     * Collects the body in memory and writes it only after a complete response with a status from
     * 200 to 299. A failed or stopped download therefore leaves no partial file, and an existing
     * file keeps its content.
     */
    start(url: string, to: Entry): Promise<string> {
      return new Promise((resolve, reject) => {
        const fail = (message: string) =>
          reject(new Error(`Unable to download a file: ${message}`));
        const received: Uint8Array[] = [];
        // Stays 0 if no head arrives, which the range check below treats as a failure.
        let status = 0;
        this.stop = request(
          { method: "GET", url, headers: [] },
          {
            onHead: (head) => (status = head.status),
            onData: (bytes) => received.push(bytes),
            onEnd: () => {
              if (status < 200 || status > 299) return fail(`HTTP ${status}`);
              // The target's folder needn't exist beforehand.
              fs.mkdirSync(path.dirname(to.path), { recursive: true });
              fs.writeFileSync(to.path, Buffer.concat(received));
              resolve(to.uri);
            },
            onFail: fail,
          },
        );
      });
    }
    /** On Android the pending promise never settles. */
    cancel(): void {
      this.stop();
    }
  }

  return {
    FileSystemFile,
    FileSystemDirectory,
    FileSystemUploadTask: expo.SharedObject,
    FileSystemDownloadTask,
    FileSystemWatcher: expo.SharedObject,
    documentDirectory: `${pathToFileURL(folders.documents).href}/`,
    cacheDirectory: `${pathToFileURL(folders.cache).href}/`,
    bundleDirectory: folders.bundle,
    totalDiskSpace: 64e9,
    availableDiskSpace: 20e9,
    info: (uri: string) => {
      // The path is decoded before the check, so "%20" in an address counts as a blank too. On iOS
      // such a file is reported as missing even if it is there.
      const found = canBeAsked(pathOf(uri)) ? statOf(pathOf(uri)) : undefined;
      return { exists: !!found, isDirectory: found?.isDirectory() ?? null };
    },
  };
});
