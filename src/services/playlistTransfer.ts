import { storage } from "#/platform/storage";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";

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
  const holders = [...new Set([...(await readHolders()), ...deviceIds])];
  await storage.setItem(HOLDERS_KEY, JSON.stringify(holders));
}

async function transfer(oldId: string, newId: string): Promise<boolean> {
  try {
    return (
      await callLmrApi(ApiEndpoints.transferDevicePlaylists(oldId, newId), { method: Methods.POST })
    ).ok;
  } catch {
    return false;
  }
}

/** Moves what earlier ids still hold to the present one. What fails is tried again at the next start. */
export async function transferHeldPlaylists(deviceId: string): Promise<void> {
  const holders = await readHolders();
  if (holders.length === 0) return;
  const left: string[] = [];
  for (const holder of holders) if (!(await transfer(holder, deviceId))) left.push(holder);
  if (left.length < holders.length) await storage.setItem(HOLDERS_KEY, JSON.stringify(left));
}
