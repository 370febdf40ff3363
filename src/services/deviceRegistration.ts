import { randomId } from "#/platform/crypto";
import { isWebBuild, target } from "#/platform/target";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, isOnline, Methods } from "#/services/backendClient";
import { DeviceInfo, getDeviceUniqueId } from "#/services/deviceInfo";
import { rememberPlaylistHolders, transferHeldPlaylists } from "#/services/playlistTransfer";

export interface Registration {
  /** The id last registered. Old records hold a boolean, which says nothing. */
  registeredId: string | boolean | undefined;
  /** Whether the backend may hold personal playlists under that id. */
  mayHoldPlaylists: () => Promise<boolean>;
  setRegisteredId: (id: string) => void;
}

async function registrationRecord() {
  if (isWebBuild) {
    const uniqueId = randomId();
    DeviceInfo.setUniqueId(uniqueId);
    return {
      locale: DeviceInfo.preferredLocales()[0]?.languageTag,
      operatingSystem: "web",
      uniqueId,
    };
  }
  const locale = DeviceInfo.locales()[0];
  if (!locale) throw new Error("The device names no locale.");
  return {
    country: locale.countryCode,
    locale: locale.languageTag,
    manufacturer: DeviceInfo.manufacturer(),
    operatingSystem: target,
    uniqueId: await getDeviceUniqueId(),
  };
}

/** Registers the device and gives its id. Whatever the backend answers counts as registered. */
async function registerDeviceToApi(setRegisteredId: (id: string) => void): Promise<string> {
  const record = await registrationRecord();
  await callLmrApi(ApiEndpoints.device(), { method: Methods.POST, data: record });
  setRegisteredId(record.uniqueId);
  return record.uniqueId;
}

type Standing = "known" | "unknown" | "unreachable";

async function askForDevice(deviceId: string): Promise<Standing> {
  if (!deviceId) return "unknown";
  try {
    return (await callLmrApi(ApiEndpoints.getDevice(deviceId))).ok ? "known" : "unknown";
  } catch {
    return (await isOnline()) ? "unknown" : "unreachable";
  }
}

/** Makes sure that the backend knows the device, and that its playlists follow it to a new id. */
export async function ensureDeviceRegistered(registration: Registration): Promise<void> {
  const { registeredId, mayHoldPlaylists, setRegisteredId } = registration;
  const oldId = typeof registeredId === "string" ? registeredId : "";
  const deviceId = await getDeviceUniqueId();
  const standing = oldId ? await askForDevice(deviceId) : "unknown";
  if (standing === "unreachable") return;
  if (standing === "known") return transferHeldPlaylists(deviceId);
  // A browser whose registration got no answer has gone by an id that only it knows.
  const holders = [oldId, isWebBuild ? deviceId : ""].filter((id) => id);
  if (holders.length > 0 && (await mayHoldPlaylists())) await rememberPlaylistHolders(holders);
  await transferHeldPlaylists(await registerDeviceToApi(setRegisteredId));
}
