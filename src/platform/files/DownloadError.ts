/**
 * Gives a failed download a reason that callers can compare, keeping the underlying error as
 * `cause`. `isStorageFull` relies on that reason, and for other errors on the wording of their
 * name and message.
 */
type DownloadFailure =
  | "aborted"
  | "timeout"
  | "network"
  | "incomplete"
  | "wrongRange"
  | "storage"
  | "storageFull";

export class DownloadError extends Error {
  readonly reason: DownloadFailure;

  constructor(reason: DownloadFailure, cause?: unknown) {
    super(`Download failed: ${reason}`, { cause });
    this.name = "DownloadError";
    this.reason = reason;
  }
}

/** Whether writing a file failed because the storage is full. */
export const isStorageFull = (error: unknown): boolean =>
  error instanceof DownloadError
    ? error.reason === "storageFull"
    : error instanceof Error &&
      /quota|no space|ENOSPC|disk full/i.test(`${error.name} ${error.message}`);
