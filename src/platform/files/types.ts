export type ResponseHead = {
  status: number;
  /** Names in lower case. */
  headers: Record<string, string>;
};

type DownloadProgress = {
  /** Includes the bytes that a resumed download already had. */
  bytesWritten: number;
  /** null when the server doesn't send the length. */
  totalBytes: number | null;
};

export type DownloadOptions = {
  headers?: Record<string, string>;
  /** Longest time without a byte; 30 s when not given. */
  timeoutMs?: number;
  /** Called before the body is read. */
  onHead?: (head: ResponseHead) => void;
  onProgress?: (progress: DownloadProgress) => void;
  /** Shortest time between two reports; 200 ms when not given. */
  progressIntervalMs?: number;
  signal?: AbortSignal;
  /**
   * For large files: writes to the final path while bytes arrive, and resumes a download that broke off, even after a
   * restart. The caller has to check whether the file is complete.
   */
  resume?: boolean;
};

export type DownloadResult = ResponseHead & {
  /** False for a status outside 200 to 299, when nothing was written. */
  ok: boolean;
};

export type FileEntry = { path: string; name: string; isFolder: boolean };

/**
 * Paths begin with "/". Missing parent folders are created. A written, moved or downloaded file appears only when it is
 * complete, and replaces an older one. All methods reject when they fail.
 */
export type Files = {
  documentsFolder: string;
  /** For large files that the app keeps for itself. */
  supportFolder: string;
  cacheFolder: string;
  temporaryFolder: string;
  exists(path: string): Promise<boolean>;
  /** Creates a folder that device backups leave out. Does nothing if it exists. */
  makeFolder(path: string): Promise<void>;
  /** The whole file, or the bytes from `start` up to, not including, `end`. */
  read(path: string, range?: { start: number; end: number }): Promise<Uint8Array<ArrayBuffer>>;
  readText(path: string): Promise<string>;
  /** The file as a value for `FormData`. It must exist until the form has been sent. */
  forForm(path: string, name: string, type: string): Promise<Blob>;
  write(path: string, content: string | Uint8Array): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** Removes a file, or a folder with its content. Does nothing if the path doesn't exist. */
  remove(path: string): Promise<void>;
  /** The folder's direct entries. */
  list(path: string): Promise<FileEntry[]>;
  size(path: string): Promise<number>;
  /** Differs after each change of the file. null when the system doesn't tell. */
  stamp(path: string): Promise<string | null>;
  /** In bytes; null when the system doesn't tell. */
  freeSpace(): Promise<number | null>;
  /** In lower-case hexadecimal digits. Handles files of any size. */
  sha256(path: string): Promise<string>;
  /** Resolves for every HTTP status; rejects with a `DownloadError` for all other failures. */
  download(url: string, path: string, options?: DownloadOptions): Promise<DownloadResult>;
};
