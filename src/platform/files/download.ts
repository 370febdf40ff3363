import type { StreamedResponse } from "#/platform/streamedResponses/types";
import { DownloadError, isStorageFull } from "./DownloadError";
import type { DownloadOptions, DownloadResult, ResponseHead } from "./types";

const TIMEOUT_MS = 30_000;
const PROGRESS_INTERVAL_MS = 200;

/** A file that is being written. `discard` deletes it, or keeps what has arrived if the download can be resumed. */
export type IncomingFile = {
  write(bytes: Uint8Array): void | Promise<void>;
  finish(): Promise<void>;
  discard(): Promise<void>;
};

type Destination = {
  /** Size of the partial file to resume; 0 for a new download. */
  heldBytes: number;
  /** Appends to the partial file if `keptBytes` isn't 0, otherwise starts over. */
  open(keptBytes: number): Promise<IncomingFile>;
};

type Fetch = (
  url: string,
  init: { headers: Record<string, string>; signal: AbortSignal },
) => Promise<StreamedResponse>;

export async function download(
  url: string,
  destination: Destination,
  options: DownloadOptions,
  fetch: Fetch,
): Promise<DownloadResult> {
  const { timeoutMs = TIMEOUT_MS, signal } = options;
  const { heldBytes } = destination;
  const watch = watchTransfer(timeoutMs, signal);
  try {
    const headers = { ...options.headers };
    if (heldBytes > 0) headers.Range = `bytes=${heldBytes}-`;
    const response = await watch.guard(fetch(url, { headers, signal: watch.signal }));
    const head: ResponseHead = {
      status: response.status,
      headers: Object.fromEntries(response.headers.entries()),
    };
    options.onHead?.(head);
    if (head.status < 200 || head.status > 299) {
      watch.stop();
      return { ...head, ok: false };
    }
    const isRest = head.status === 206;
    if (isRest && !startsAt(head, heldBytes)) throw new DownloadError("wrongRange");
    await receive(response, head, destination, isRest ? heldBytes : 0, options, watch);
    return { ...head, ok: true };
  } catch (error) {
    watch.stop();
    throw error;
  } finally {
    watch.end();
  }
}

function startsAt(head: ResponseHead, start: number): boolean {
  return start > 0 && (head.headers["content-range"] ?? "").startsWith(`bytes ${start}-`);
}

async function receive(
  response: StreamedResponse,
  head: ResponseHead,
  destination: Destination,
  keptBytes: number,
  options: DownloadOptions,
  watch: TransferWatch,
): Promise<void> {
  const length = bodyLength(response, head);
  const totalBytes = length === null ? null : keptBytes + length;
  const file = await destination.open(keptBytes).catch(asStorageError);
  let bytesWritten = keptBytes;
  let reportedAt = 0;
  const report = () => {
    reportedAt = Date.now();
    options.onProgress?.({ bytesWritten, totalBytes });
  };
  try {
    const reader = response.body?.getReader();
    while (reader) {
      const { done, value } = await watch.guard(reader.read());
      if (done || !value) break;
      await write(file, value).catch(asStorageError);
      bytesWritten += value.byteLength;
      if (Date.now() - reportedAt >= (options.progressIntervalMs ?? PROGRESS_INTERVAL_MS)) report();
    }
    if (totalBytes !== null && bytesWritten !== totalBytes) throw new DownloadError("incomplete");
  } catch (error) {
    // Reports the first error, even if discarding fails as well.
    await file.discard().catch(() => undefined);
    throw error;
  }
  await file.finish().catch(asStorageError);
  report();
}

/** On phones `write` throws at once; this turns the error into a rejection. */
const write = async (file: IncomingFile, bytes: Uint8Array) => file.write(bytes);

/** The expected length of the body. null when it is compressed, or when the server may hide that from other origins. */
function bodyLength(response: StreamedResponse, { headers }: ResponseHead): number | null {
  const packing =
    headers["content-encoding"] ?? (response.type === "cors" ? "unknown" : "identity");
  const length = headers["content-length"];
  return packing === "identity" && length !== undefined && /^\d+$/.test(length)
    ? Number(length)
    : null;
}

function asStorageError(error: unknown): never {
  throw new DownloadError(isStorageFull(error) ? "storageFull" : "storage", error);
}

type TransferWatch = ReturnType<typeof watchTransfer>;

/** Ends a transfer that was aborted or has stalled, even if the network layer ignores the signal. */
function watchTransfer(timeoutMs: number, outer: AbortSignal | undefined) {
  const controller = new AbortController();
  let interrupt: (error: DownloadError) => void = () => {};
  const interrupted = new Promise<never>((_, reject) => {
    interrupt = reject;
  });
  interrupted.catch(() => undefined);
  const abort = () => {
    interrupt(new DownloadError("aborted", outer?.reason));
    controller.abort();
  };
  if (outer?.aborted) abort();
  outer?.addEventListener("abort", abort);
  let timer: ReturnType<typeof setTimeout> | undefined;

  return {
    signal: controller.signal,
    async guard<T>(step: Promise<T>): Promise<T> {
      timer = setTimeout(() => {
        interrupt(new DownloadError("timeout"));
        controller.abort();
      }, timeoutMs);
      const told = step.catch((error: unknown) => {
        throw new DownloadError("network", error);
      });
      try {
        return await Promise.race([interrupted, told]);
      } finally {
        clearTimeout(timer);
      }
    },
    stop: () => controller.abort(),
    end: () => outer?.removeEventListener("abort", abort),
  };
}
