import { device } from "#/platform/device";
import { inference } from "#/platform/inference";
import type { Inference } from "#/platform/inference/types";
import { target } from "#/platform/target";

const RUNTIME_VERSION = 1;
const OLDEST_IOS = 18;

/** Tells why models can't run on this device. Undefined if they can. */
export function offlineUnavailableReason():
  | "offline_requiresIOS18"
  | "offline_runtimeUnavailable"
  | undefined {
  if (target === "ios" && Number.parseFloat(device.systemVersion()) < OLDEST_IOS)
    return "offline_requiresIOS18";
  return inference?.runtimeVersion === RUNTIME_VERSION ? undefined : "offline_runtimeUnavailable";
}

export function getNativeInference(): Inference {
  const reason = offlineUnavailableReason();
  if (reason || !inference) throw new Error(reason);
  return inference;
}
