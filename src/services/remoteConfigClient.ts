import { wait } from "#/platform/scheduling/wait";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { storage } from "#/platform/storage";
import { EnvironmentConfig, isDevelopmentMode } from "#/services/environment";

export type RemoteConfigDefaults = Record<string, boolean | number | string>;

/** "remote": fetched. "default": built in. "static": neither. */
type RemoteConfigSource = "remote" | "default" | "static";

export interface RemoteConfigValue {
  asBoolean(): boolean;
  asNumber(): number;
  asString(): string;
  getSource(): RemoteConfigSource;
}

export type RemoteConfigListener = (updatedKeys?: Set<string>) => void;
export type RemoteConfigErrorCallback = (error: unknown) => void;

export interface RemoteConfigClient {
  ensureInitialized(defaults?: RemoteConfigDefaults): Promise<void>;
  /** Sends a request only if the last one is more than an hour old. */
  fetchAndActivate(): Promise<void>;
  refreshAndActivate(): Promise<void>;
  /** Sets properties that the values can depend on, from the next fetch on. null removes one. */
  setCustomSignals(signals: Record<string, string | null>): Promise<void>;
  getValue(key: string): RemoteConfigValue;
  subscribeToUpdates(
    listener: RemoteConfigListener,
    onError?: RemoteConfigErrorCallback,
  ): () => void;
}

const MINIMUM_FETCH_INTERVAL_MS = 3_600_000;

let defaults: RemoteConfigDefaults = {};
let active: Record<string, unknown> = {};
let fetchedAt: number | null = null;

function valueOf(value: unknown, source: RemoteConfigSource): RemoteConfigValue {
  const text = value === null || value === undefined ? "" : String(value);
  return {
    asBoolean: () => /^(1|true|t|yes|y|on)$/i.test(text),
    asNumber: () => Number(text) || 0,
    asString: () => text,
    getSource: () => source,
  };
}

/** Fetches the flags from Firebase, or from the local server. Other builds use the built-in defaults. */
async function fetchFlags(): Promise<Record<string, unknown>> {
  if (process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID)
    return (await import("./firebaseSettings")).fetchSettings();
  if (!isDevelopmentMode()) return {};
  const response = await fetch(`${EnvironmentConfig.API_BASE_URL}/_control/remote-flags`);
  // The current values stay, as without a network.
  if (!response.ok) throw new Error(`The flags were answered with status ${response.status}.`);
  const flags: unknown = await response.json();
  return flags && typeof flags === "object" ? (flags as Record<string, unknown>) : {};
}

const STORED = "lumaro.remoteFlags";
const LONGEST_READING_MS = 1000;

/** The last fetched values apply until the next fetch, also without a network. */
const restored = storage
  .getItem(STORED)
  .then((text) => {
    if (fetchedAt === null) active = JSON.parse(text ?? "{}") as Record<string, unknown>;
  })
  .catch(() => {
    // The built-in defaults apply then.
  });

const LONGEST_ANSWER_MS = 15_000;

async function fetchAfresh(): Promise<void> {
  active = await withinLimit(fetchFlags(), LONGEST_ANSWER_MS);
  fetchedAt = Date.now();
  storage.setItem(STORED, JSON.stringify(active)).catch(() => {
    // The next fetch tries again.
  });
}

export const remoteConfigClient: RemoteConfigClient = {
  async ensureInitialized(given) {
    if (given && Object.keys(given).length > 0) defaults = { ...given };
    await Promise.race([restored, wait(LONGEST_READING_MS)]);
  },
  async fetchAndActivate() {
    if (fetchedAt === null || Math.abs(Date.now() - fetchedAt) >= MINIMUM_FETCH_INTERVAL_MS)
      await fetchAfresh();
  },
  refreshAndActivate: fetchAfresh,
  async setCustomSignals(signals) {
    if (process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID)
      await (await import("./firebaseSettings")).setSignals(signals);
  },
  getValue(key) {
    if (Object.hasOwn(active, key)) return valueOf(active[key], "remote");
    if (Object.hasOwn(defaults, key)) return valueOf(defaults[key], "default");
    return valueOf(null, "static");
  },
  // Neither source reports changes.
  subscribeToUpdates: () => () => {},
};
