export type ResponseHead = {
  status: number;
  /** Names in lower case. */
  headers: Record<string, string>;
};

type DownloadProgress = {
  /** Of the file, with what lay there already. */
  bytesWritten: number;
  /** null when the server doesn't say. */
  totalBytes: number | null;
};

export type DownloadOptions = {
  headers?: Record<string, string>;
  /** Longest time without a byte; 30 s when not given. */
  timeoutMs?: number;
  /** Told before the body is read. */
  onHead?: (head: ResponseHead) => void;
  onProgress?: (progress: DownloadProgress) => void;
  /** Shortest time between two reports; 200 ms when not given. */
  progressIntervalMs?: number;
  signal?: AbortSignal;
  /**
   * For big files: the file grows under its name while bytes arrive, and a broken download is gone on from
   * where it stopped, even after the app was closed. Whether the file is whole is for the caller to check.
   */
  goOn?: boolean;
};

export type DownloadResult = ResponseHead & {
  /** The file is there. False for a status outside 200 to 299: nothing was written. */
  ok: boolean;
};

export type FileEntry = { path: string; name: string; isFolder: boolean };

/**
 * Paths begin with "/". Missing parent folders are made. A written, moved or downloaded file appears
 * under its name only when it is complete, and replaces an older one. What can't be done rejects.
 */
export type Files = {
  documentsFolder: string;
  /** For large files that the app keeps for itself. */
  supportFolder: string;
  cacheFolder: string;
  temporaryFolder: string;
  exists(path: string): Promise<boolean>;
  /** For what can be had again: backups of the device leave it out. Fine when the folder is there already. */
  makeFolder(path: string): Promise<void>;
  /** The whole file, or the bytes from `start` up to, not including, `end`. */
  read(path: string, range?: { start: number; end: number }): Promise<Uint8Array<ArrayBuffer>>;
  readText(path: string): Promise<string>;
  readBase64(path: string): Promise<string>;
  /** What `FormData` takes for the file. It must be there until the form has been sent. */
  forForm(path: string, name: string, type: string): Promise<Blob>;
  write(path: string, content: string | Uint8Array): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** Folders go with all they hold. Fine when nothing is there. */
  remove(path: string): Promise<void>;
  /** What the folder holds itself, without the insides of its folders. */
  list(path: string): Promise<FileEntry[]>;
  size(path: string): Promise<number>;
  /** Another text after each change of the file; null when the system doesn't tell. */
  stamp(path: string): Promise<string | null>;
  /** Bytes that can still be stored; null when the system doesn't say. */
  freeSpace(): Promise<number | null>;
  /** Lower-case hexadecimal digits. Files of any size. */
  sha256(path: string): Promise<string>;
  /** Resolves for every answer of the server; rejects with a `DownloadError` for everything else. */
  download(url: string, path: string, options?: DownloadOptions): Promise<DownloadResult>;
};
