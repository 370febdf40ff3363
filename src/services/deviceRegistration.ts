import { randomId } from "#/platform/crypto";
import { isWebBuild, target } from "#/platform/target";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { DeviceInfo, getDeviceUniqueId } from "#/services/deviceInfo";
import { rememberPlaylistHolders, transferHeldPlaylists } from "#/services/playlistTransfer";

interface Registration {
  /** The last registered id. Old records have a boolean, which is ignored. */
  registeredId: string | boolean | undefined;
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

/** Registers the device and gives its id. Any response of the backend counts as registered. */
async function registerDeviceToApi(setRegisteredId: (id: string) => void): Promise<string> {
  const record = await registrationRecord();
  const answer = await askBackend(ApiEndpoints.device(), readNothing, {
    method: Methods.POST,
    data: record,
  });
  if (!answer.ok && answer.why === "unreachable")
    throw new Error("The registration got no answer.");
  setRegisteredId(record.uniqueId);
  return record.uniqueId;
}

type Standing = "known" | "unknown" | "undecided";

async function askForDevice(deviceId: string): Promise<Standing> {
  if (!deviceId) return "unknown";
  const answer = await askBackend(ApiEndpoints.getDevice(deviceId), readNothing);
  if (answer.ok) return "known";
  return answer.why === "refused" ? "unknown" : "undecided";
}

/** Registers the device if necessary, and moves its playlists to a new id. */
export async function ensureDeviceRegistered(registration: Registration): Promise<void> {
  const { registeredId, setRegisteredId } = registration;
  const oldId = typeof registeredId === "string" ? registeredId : "";
  const deviceId = await getDeviceUniqueId();
  const standing = oldId ? await askForDevice(deviceId) : "unknown";
  // After a failure the device keeps its id.
  if (standing === "undecided") return;
  if (standing === "known") return transferHeldPlaylists(deviceId);
  // The backend may hold playlists under either id: a browser whose registration got no answer has already used its
  // own.
  await rememberPlaylistHolders([oldId, isWebBuild ? deviceId : ""].filter((id) => id));
  await transferHeldPlaylists(await registerDeviceToApi(setRegisteredId));
}
