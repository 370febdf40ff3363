import { wait } from "#/platform/scheduling/wait";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { storage } from "#/platform/storage";
import { EnvironmentConfig, isDevelopmentMode } from "#/services/environment";

export type RemoteConfigDefaults = Record<string, boolean | number | string>;

/** "remote": fetched and in force; "default": built in; "static": neither. */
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
  /** Asks the server only when the last answer is older than the shortest interval between fetches. */
  fetchAndActivate(): Promise<void>;
  refreshAndActivate(): Promise<void>;
  /** What the server may choose the values by, from the next fetch on; null takes it away. */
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

/** From Firebase, or from the local server while its control requests are on. Other builds run on the built-in defaults. */
async function fetchFlags(): Promise<Record<string, unknown>> {
  if (process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID)
    return (await import("./firebaseSettings")).fetchSettings();
  if (!isDevelopmentMode()) return {};
  const response = await fetch(`${EnvironmentConfig.API_BASE_URL}/_control/remote-flags`);
  // The values in force stay, as they do without a connection.
  if (!response.ok) throw new Error(`The flags were answered with status ${response.status}.`);
  const flags: unknown = await response.json();
  return flags && typeof flags === "object" ? (flags as Record<string, unknown>) : {};
}

const STORED = "lumaro.remoteFlags";
const LONGEST_READING_MS = 1000;

/** The last fetched values also hold after a start without a network. */
const restored = storage
  .getItem(STORED)
  .then((text) => {
    if (fetchedAt === null) active = JSON.parse(text ?? "{}") as Record<string, unknown>;
  })
  .catch(() => {
    // The built-in defaults hold then.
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
  // Neither source pushes changes.
  subscribeToUpdates: () => () => {},
};
