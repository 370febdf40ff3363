// Sends the same requests as Firebase's package for web pages, which doesn't run on phones.
import { randomId } from "#/platform/crypto";
import { storage } from "#/platform/storage";
import { DeviceInfo } from "#/services/deviceInfo";

const project = process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID ?? "";
const apiKey = process.env.EXPO_PUBLIC_FIREBASE_API_KEY ?? "";
const appId = process.env.EXPO_PUBLIC_FIREBASE_APP_ID ?? "";
/** A test server that replaces both of Google's. */
const trial = process.env.EXPO_PUBLIC_FIREBASE_URL;
const installations = `${trial || "https://firebaseinstallations.googleapis.com"}/v1/projects/${project}/installations`;
const settings = `${trial || "https://firebaseremoteconfig.googleapis.com"}/v1/projects/${project}/namespaces/firebase:fetch?key=${apiKey}`;

/** The package's versions that these requests were taken from. */
const SDK_VERSION = "12.19.0";
const INSTALLATIONS_VERSION = "w:0.6.25";

const STORAGE_KEY = "lumaro.firebase";
const RENEWED_BEFORE_END_MS = 3_600_000;

interface AuthToken {
  token: string;
  /** Such as "604800s". */
  expiresIn: string;
}

/** Identifies this installation to the service, which can give settings to a part of all installations. */
interface Installation {
  id: string;
  refreshToken: string;
  token: string;
  endsAt: number;
}

interface Stored {
  installation?: Installation;
  /** Properties that settings can depend on, such as the organization. Stored for the first request of the next start. */
  signals: Record<string, string>;
}

const restored: Promise<Stored> = storage
  .getItem(STORAGE_KEY)
  .then((text) => (text ? (JSON.parse(text) as Stored) : { signals: {} }))
  .catch(() => ({ signals: {} }));

function save(known: Stored): void {
  storage.setItem(STORAGE_KEY, JSON.stringify(known)).catch(() => {
    // Kept in memory until the app closes.
  });
}

const post = (address: string, body: object, headers?: Record<string, string>) =>
  fetch(address, {
    method: "POST",
    headers: { "Content-Type": "application/json", ...headers },
    body: JSON.stringify(body),
  });

async function read<Answer>(response: Response): Promise<Answer> {
  if (!response.ok) throw new Error(`Firebase answered with status ${response.status}`);
  return (await response.json()) as Answer;
}

const endOf = ({ expiresIn }: AuthToken) => Date.now() + Number.parseInt(expiresIn, 10) * 1000;

async function install(): Promise<Installation> {
  // The service expects 22 characters, beginning with a letter from c to f.
  const id = `c${randomId().replaceAll("-", "").slice(0, 21)}`;
  const answer = await read<{ fid?: string; refreshToken: string; authToken: AuthToken }>(
    await post(
      installations,
      { fid: id, authVersion: "FIS_v2", appId, sdkVersion: INSTALLATIONS_VERSION },
      { "x-goog-api-key": apiKey },
    ),
  );
  const { fid = id, refreshToken, authToken } = answer;
  return { id: fid, refreshToken, token: authToken.token, endsAt: endOf(authToken) };
}

async function renew(known: Installation): Promise<Installation> {
  const response = await post(
    `${installations}/${known.id}/authTokens:generate`,
    { installation: { sdkVersion: INSTALLATIONS_VERSION, appId } },
    { "x-goog-api-key": apiKey, Authorization: `FIS_v2 ${known.refreshToken}` },
  );
  // The service no longer knows the installation.
  if (response.status === 401 || response.status === 404) return install();
  const authToken = await read<AuthToken>(response);
  return { ...known, token: authToken.token, endsAt: endOf(authToken) };
}

async function getInstallation(known: Stored): Promise<Installation> {
  const { installation } = known;
  if (installation && installation.endsAt > Date.now() + RENEWED_BEFORE_END_MS) return installation;
  known.installation = await (installation ? renew(installation) : install());
  save(known);
  return known.installation;
}

/** Takes effect at the next fetch. null removes a signal. */
export async function setSignals(given: Record<string, string | null>): Promise<void> {
  const known = await restored;
  for (const [name, value] of Object.entries(given))
    if (value === null) delete known.signals[name];
    else known.signals[name] = value;
  save(known);
}

export async function fetchSettings(): Promise<Record<string, unknown>> {
  const known = await restored;
  const { id, token } = await getInstallation(known);
  const { entries, state } = await read<{ entries?: Record<string, string>; state?: string }>(
    await post(settings, {
      sdk_version: SDK_VERSION,
      app_instance_id: id,
      app_instance_id_token: token,
      app_id: appId,
      language_code: DeviceInfo.preferredLocales()[0]?.languageTag ?? "en-US",
      custom_signals: known.signals,
    }),
  );
  if (entries) return entries;
  // No settings are defined. Other responses without settings count as failures, so the current values stay.
  if (state === "NO_TEMPLATE" || state === "EMPTY_CONFIG") return {};
  throw new Error("Firebase answered without settings");
}
