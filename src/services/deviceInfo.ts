import { device } from "#/platform/device";
import type { Device } from "#/platform/device/types";

/** Facts about the device, for the backend and the support address. */
export const DeviceInfo: Device = device;

export const apiVersion = "3.0";
export const appVersion: string = device.appVersion();

/** Read for every request, since the web build gets its id only when the device is registered. */
export async function getDeviceUniqueId(): Promise<string> {
  return device.uniqueId();
}
