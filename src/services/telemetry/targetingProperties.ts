import { requestRemoteConfigRefetchAfterUserProperty } from "#/services/remoteConfig";
import { outlets } from "#/services/telemetry/outlets";

const asText = (value: unknown) => (value === null || value === undefined ? null : String(value));

export async function setAnalyticsUserProperty(name: string, value: unknown): Promise<void> {
  await outlets.firebaseAnalytics.setUserProperty(name, asText(value));
}

/** Makes the analytics service send the properties at once, so that the next fetch of the settings takes them into account. */
export async function logUserPropertySyncEvent(
  eventName = "remote_config_user_property_updated",
  parameters: Record<string, unknown> = {},
): Promise<void> {
  await outlets.firebaseAnalytics.logEvent(eventName, parameters);
}

interface TargetingOptions {
  fireUploadEvent?: boolean;
  triggerRefetch?: boolean;
  refetchDelayMs?: number;
}

/** Sets a property that remote settings can depend on. */
export async function setRemoteConfigUserProperty(
  property: string,
  value: unknown,
  { fireUploadEvent = true, triggerRefetch = false, refetchDelayMs }: TargetingOptions = {},
): Promise<void> {
  await setAnalyticsUserProperty(property, value);
  await outlets.remoteConfig.setCustomSignals({ [property]: asText(value) });
  if (fireUploadEvent) await logUserPropertySyncEvent(undefined, { property });
  if (triggerRefetch) requestRemoteConfigRefetchAfterUserProperty(refetchDelayMs);
}
