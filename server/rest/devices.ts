/*
 * Keeps the ids of registered devices in a set, so registering twice changes nothing, and hands
 * playlists over from one device id to another.
 */
import type { Backend } from "../backend";
import { Refusal } from "../http/refusal";
import type { Endpoints } from "./endpoints";

export function deviceEndpoints(api: Endpoints, { state }: Backend): void {
  api.open("POST /api/Device", (call) => {
    const uniqueId = call.text("uniqueId");
    // Locale and operating system are checked but not stored.
    call.text("locale");
    call.text("operatingSystem");
    state.devices.add(uniqueId);
  });

  api.open("GET /api/Device/:uniqueId", (call) => {
    if (!state.devices.has(call.path("uniqueId"))) throw new Refusal(404);
  });

  api.open("POST /api/Device/:oldUniqueId/playlist-transfer", (call) => {
    const newUniqueId = call.query("newUniqueId");
    if (!newUniqueId) throw new Refusal(400);
    // Neither id has to be registered. Without matching playlists nothing changes.
    for (const playlist of state.playlists) {
      if (playlist.deviceId === call.path("oldUniqueId")) playlist.deviceId = newUniqueId;
    }
  });
}
