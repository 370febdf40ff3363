import { randomId } from "#/platform/crypto";
import { storage } from "#/platform/storage";
import { target } from "#/platform/target";
import { appVersion, DeviceInfo } from "#/services/deviceInfo";
import type { TelemetryOutlets } from "#/services/telemetry/outlets";
import { Outbox } from "./Outbox";

const server = process.env.EXPO_PUBLIC_AMPLITUDE_URL || "https://api2.amplitude.com/2/httpapi";

const DEVICE_KEY = "lumaro.analyticsDevice";
const SESSION_ENDS_AFTER_MS = 30 * 60_000;

let apiKey = "";
let deviceId: string | null = null;

/** A random id, so that events can't be linked to the device's data in other services. */
async function getDeviceId(): Promise<string> {
  deviceId ??= await storage.getItem(DEVICE_KEY);
  if (deviceId === null) {
    deviceId = randomId();
    await storage.setItem(DEVICE_KEY, deviceId);
  }
  return deviceId;
}

const device = {
  platform: { web: "Web", android: "Android", ios: "iOS" }[target],
  app_version: appVersion,
  os_name: DeviceInfo.system(),
  os_version: DeviceInfo.systemVersion(),
  device_manufacturer: DeviceInfo.manufacturer(),
  device_model: DeviceInfo.model(),
};

const outbox = new Outbox("amplitude", 100, async (events) => {
  const device_id = await getDeviceId();
  return fetch(server, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({
      api_key: apiKey,
      events: events.map((event) => ({ ...event, ...device, device_id })),
    }),
  });
});

let sessionId = 0;
let lastEventAt = 0;

function send(event_type: string, properties: object): void {
  const time = Date.now();
  if (time - lastEventAt > SESSION_ENDS_AFTER_MS) sessionId = time;
  lastEventAt = time;
  // The service uses `insert_id` to drop events that arrive twice.
  outbox.add({ event_type, time, session_id: sessionId, insert_id: randomId(), ...properties });
}

export const amplitude: TelemetryOutlets["amplitude"] = {
  init(key) {
    apiKey = key;
  },
  logEvent: (name, properties) => send(name, { event_properties: properties }),
  identify: (property, value) =>
    send("$identify", {
      user_properties:
        value === null ? { $unset: { [property]: "-" } } : { $set: { [property]: value } },
    }),
};
