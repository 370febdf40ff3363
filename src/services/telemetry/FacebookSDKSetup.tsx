/*
 * Renders nothing, and once the store holds a user who isn't on a clinic account, an effect starts
 * Facebook's SDK, with a failure handed to the crash logger.
 */
import { useEffect } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { FirebaseCrashlyticsLogger } from "#/services/telemetry/FirebaseCrashlyticsLogger";
import { outlets } from "#/services/telemetry/outlets";

async function startAppEvents(): Promise<void> {
  try {
    await outlets.facebook.initializeSDK();
    await outlets.facebook.setAutoLogAppEventsEnabled(true);
  } catch (error) {
    FirebaseCrashlyticsLogger.logFacebookSdkInitializationError(error);
  }
}

/** Starts Facebook's SDK and its automatic events, but not for a clinic's shared account. */
export function FacebookSDKSetup() {
  const userInfo = useAppSelector((state) => state.account.userInfo);
  useEffect(() => {
    // The effect runs again whenever the userInfo object is replaced, not only at sign-in.
    if (userInfo && !userInfo.isClinicAccount) void startAppEvents();
  }, [userInfo]);
  return null;
}
