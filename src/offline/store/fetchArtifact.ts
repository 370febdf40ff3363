import type { ModelArtifact } from "#/offline/catalogue/offlineModel";
import { DownloadError } from "#/platform/files";
import type { Files } from "#/platform/files/types";
import { unlessAborted } from "#/platform/scheduling/aborting";
import { wait } from "#/platform/scheduling/wait";
import { isDevelopmentMode } from "#/services/environment";
import type { VerifiedFiles } from "./VerifiedFiles";

/** Delays before the connection is tried again, long enough for a short gap in the network, as in a lift. */
const PAUSES_MS = [1000, 2000, 4000, 8000];

interface Fetching {
  files: Files;
  verified: VerifiedFiles;
  signal: AbortSignal;
  onProgress(heldBytes: number): void;
}

/** Throws if the file could not be verified or has an unsafe address. */
export function refuseUnsafe({ url, sha256 }: ModelArtifact): void {
  if (!/^[0-9a-f]{64}$/.test(sha256)) throw new Error("offline_accessRequired");
  if (!isSafeAddress(url)) throw new Error("offline_downloadFailed");
}

/** Downloads a file and verifies it. Resumes an interrupted download. */
export async function fetchArtifact(
  artifact: ModelArtifact,
  path: string,
  { files, verified, signal, onProgress }: Fetching,
): Promise<void> {
  // Verifying a large file takes long, so a cancellation doesn't wait for it.
  const isWhole = () => unlessAborted(verified.isWhole(path, artifact), [signal]);
  if (await isWhole()) return;
  if ((await verified.sizeOf(path)) >= artifact.bytes) await files.remove(path);

  await untilNothingComes(
    async () => {
      const { ok, status } = await files.download(artifact.url, path, {
        resume: true,
        signal,
        onProgress: ({ bytesWritten }) => onProgress(bytesWritten),
      });
      // The server's file is now shorter than the part that was downloaded before.
      if (status === 416) await files.remove(path);
      if (status === 401 || status === 403) throw new Error("offline_accessRequired");
      if (!ok) throw new Error("offline_downloadFailed");
      // If the server sent no length, an interrupted transfer looks complete.
      if ((await verified.sizeOf(path)) < artifact.bytes) throw new DownloadError("incomplete");
    },
    () => verified.sizeOf(path),
    signal,
  );

  if (await isWhole()) return;
  await files.remove(path);
  throw new Error("offline_integrityFailed");
}

/** Resumes the transfer after network failures. Gives up if the first try, or several in a row, bring no data. */
async function untilNothingComes(
  transfer: () => Promise<void>,
  heldBytes: () => Promise<number>,
  signal: AbortSignal,
): Promise<void> {
  let vainTries: number | undefined;
  for (;;) {
    const before = await heldBytes();
    try {
      return await transfer();
    } catch (error) {
      const isTorn =
        error instanceof DownloadError &&
        ["network", "timeout", "incomplete"].includes(error.reason);
      if ((await heldBytes()) > before) vainTries = 0;
      const pauseMs = vainTries === undefined ? undefined : PAUSES_MS[vainTries++];
      if (!isTorn || pauseMs === undefined) throw error;
      await unlessAborted(wait(pauseMs), [signal]);
    }
  }
}

/** http is only allowed in builds for the local server, and only to this machine. */
function isSafeAddress(url: string): boolean {
  const { protocol, hostname } = new URL(url);
  const isThisMachine = ["localhost", "127.0.0.1", "[::1]"].includes(hostname);
  return protocol === "https:" || (protocol === "http:" && isThisMachine && isDevelopmentMode());
}
