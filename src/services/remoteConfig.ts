/*
 * Puts one shared initialization, one set of listeners and one refetch timer in front of the
 * remote config outlet. A fetch first waits for the initialization, which hands over the defaults,
 * then loads the values and tells the listeners. Reading a value goes straight to the outlet and
 * waits for nothing.
 */
import { Listeners } from "#/platform/Listeners";
import type {
  RemoteConfigDefaults,
  RemoteConfigErrorCallback,
  RemoteConfigListener,
  RemoteConfigValue,
} from "#/services/remoteConfigClient";
import { outlets } from "#/services/telemetry/outlets";

export type { RemoteConfigValue } from "#/services/remoteConfigClient";

export const SESSION_LOGGING_FEATURE_FLAG_KEY = "feature_session_logging";
export const LINGUISTIC_LAB_FLAG_KEY = "feature_linguistic_pipeline_lab";
export const DETECT_LANGUAGE_FLAG_KEY = "feature_detect_language";
const HANDS_FREE_FEATURE_FLAG_KEY = "feature_hands_free";
export const SEARCH_API_V2_FEATURE_FLAG_KEY = "feature_search_api_v2";
export const INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY =
  "onboarding_initial_target_language_code";
const INITIAL_ONBOARDING_TARGET_LANGUAGE_DEFAULT = "es-ES";

export const remoteConfigDefaults: RemoteConfigDefaults = {
  [SESSION_LOGGING_FEATURE_FLAG_KEY]: false,
  [LINGUISTIC_LAB_FLAG_KEY]: false,
  [DETECT_LANGUAGE_FLAG_KEY]: true,
  [HANDS_FREE_FEATURE_FLAG_KEY]: false,
  [SEARCH_API_V2_FEATURE_FLAG_KEY]: false,
  [INITIAL_ONBOARDING_TARGET_LANGUAGE_REMOTE_CONFIG_KEY]:
    INITIAL_ONBOARDING_TARGET_LANGUAGE_DEFAULT,
};

const REFETCH_DELAY_MS = 20_000;

const listeners = new Listeners();
let initialization: Promise<void> | null = null;
let refetchTimer: ReturnType<typeof setTimeout> | null = null;

export function ensureRemoteConfigInitialized(): Promise<void> {
  // The promise is kept for later calls. A failure clears it, or else every later call would get
  // the same rejection and no new attempt could start.
  initialization ??= outlets.remoteConfig
    .ensureInitialized(remoteConfigDefaults)
    .catch((error: unknown) => {
      initialization = null;
      throw error;
    });
  return initialization;
}

/** Concurrent calls share a fetch. All listeners are called after a success. */
function sharedFetch(fetchValues: () => Promise<void>): () => Promise<void> {
  // Each wrapped function has its own slot, so a normal fetch and a forced refresh can overlap.
  // The slot is emptied after a failure too.
  let underWay: Promise<void> | null = null;
  const run = async () => {
    await ensureRemoteConfigInitialized();
    await fetchValues();
    listeners.tell();
  };
  return () => {
    underWay ??= run().finally(() => {
      underWay = null;
    });
    return underWay;
  };
}

export const fetchAndActivateRemoteConfig = sharedFetch(() =>
  outlets.remoteConfig.fetchAndActivate(),
);
/** Always asks the server. */
export const refreshRemoteConfig = sharedFetch(() => outlets.remoteConfig.refreshAndActivate());

export function subscribeToRemoteConfigUpdates(
  listener: RemoteConfigListener,
  onError?: RemoteConfigErrorCallback,
): () => void {
  // The listener hears of fetches made here and of updates that the outlet reports. The returned
  // function ends both.
  const ends = [
    listeners.add(listener),
    outlets.remoteConfig.subscribeToUpdates(listener, onError),
  ];
  return () => ends.forEach((end) => end());
}

export function getRemoteConfigValue(key: string): RemoteConfigValue {
  return outlets.remoteConfig.getValue(key);
}

/** Several changes in a row cause a single fetch, `delayMs` after the first one. */
export function requestRemoteConfigRefetchAfterUserProperty(delayMs = REFETCH_DELAY_MS): void {
  // With the default delay, calls at 0 and 15 seconds give one refresh at 20 seconds. The timer is
  // cleared before the refresh, so a change during it can plan another.
  refetchTimer ??= setTimeout(() => {
    refetchTimer = null;
    refreshRemoteConfig().catch(() => {
      // The current values stay.
    });
  }, delayMs);
}
