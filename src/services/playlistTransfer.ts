import { storage } from "#/platform/storage";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";

const HOLDERS_KEY = "narvo.kvo.playlistHolders";
/** Some backends always fail for an unknown id. */
const MOST_FAILURES = 5;

/** A device id that may hold personal playlists, with the number of times that the backend failed to move them. */
type Holder = [id: string, failures: number];

async function readHolders(): Promise<Holder[]> {
  try {
    const holders: unknown = JSON.parse((await storage.getItem(HOLDERS_KEY)) ?? "[]");
    if (!Array.isArray(holders)) return [];
    // Earlier versions stored the ids alone.
    return holders.flatMap((holder: unknown): Holder[] => {
      const [id, failures = 0] = (Array.isArray(holder) ? holder : [holder]) as unknown[];
      return typeof id === "string" ? [[id, Number(failures)]] : [];
    });
  } catch {
    return [];
  }
}

const writeHolders = (holders: Holder[]): Promise<void> =>
  storage.setItem(HOLDERS_KEY, JSON.stringify(holders));

/** Stores device ids that may have personal playlists, until these have been moved. */
export async function rememberPlaylistHolders(deviceIds: string[]): Promise<void> {
  if (deviceIds.length === 0) return;
  const holders = new Map<string, number>(await readHolders());
  for (const id of deviceIds) if (!holders.has(id)) holders.set(id, 0);
  await writeHolders([...holders]);
}

/** Moves the playlists of earlier device ids to the current one. After a failure the next start tries again. */
export async function transferHeldPlaylists(deviceId: string): Promise<void> {
  const holders = await readHolders();
  if (holders.length === 0) return;
  const left: Holder[] = [];
  for (const [holder, failures] of holders) {
    const address = ApiEndpoints.transferDevicePlaylists(holder, deviceId);
    const answer = await askBackend(address, readNothing, { method: Methods.POST });
    // The backend refuses if there is nothing to move.
    if (answer.ok || answer.why === "refused") continue;
    const failed = failures + (answer.why === "broken" ? 1 : 0);
    if (failed < MOST_FAILURES) left.push([holder, failed]);
  }
  await writeHolders(left);
}
