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
