import { storage } from "#/platform/storage";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";

const HOLDERS_KEY = "narvo.kvo.playlistHolders";

async function readHolders(): Promise<string[]> {
  try {
    const holders: unknown = JSON.parse((await storage.getItem(HOLDERS_KEY)) ?? "[]");
    return Array.isArray(holders) ? holders.filter((id) => typeof id === "string") : [];
  } catch {
    return [];
  }
}

/** Keeps in mind that these device ids may hold personal playlists, until they have been moved. */
export async function rememberPlaylistHolders(deviceIds: string[]): Promise<void> {
  if (deviceIds.length === 0) return;
  const holders = [...new Set([...(await readHolders()), ...deviceIds])];
  await storage.setItem(HOLDERS_KEY, JSON.stringify(holders));
}

/** Moves what earlier ids still hold to the present one. What fails is tried again at the next start. */
export async function transferHeldPlaylists(deviceId: string): Promise<void> {
  const holders = await readHolders();
  if (holders.length === 0) return;
  const left: string[] = [];
  for (const holder of holders) {
    const address = ApiEndpoints.transferDevicePlaylists(holder, deviceId);
    const { ok } = await askBackend(address, readNothing, { method: Methods.POST });
    if (!ok) left.push(holder);
  }
  if (left.length < holders.length) await storage.setItem(HOLDERS_KEY, JSON.stringify(left));
}
