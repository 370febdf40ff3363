// Asks Firebase for remote settings as its package for web pages does, which itself doesn't run on phones.
import { randomId } from "#/platform/crypto";
import { storage } from "#/platform/storage";
import { DeviceInfo } from "#/services/deviceInfo";

const project = process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID ?? "";
const apiKey = process.env.EXPO_PUBLIC_FIREBASE_API_KEY ?? "";
const appId = process.env.EXPO_PUBLIC_FIREBASE_APP_ID ?? "";
/** For trials: one server in place of Google's two. */
const trial = process.env.EXPO_PUBLIC_FIREBASE_URL;
const installations = `${trial || "https://firebaseinstallations.googleapis.com"}/v1/projects/${project}/installations`;
const settings = `${trial || "https://firebaseremoteconfig.googleapis.com"}/v1/projects/${project}/namespaces/firebase:fetch?key=${apiKey}`;

/** The package's versions whose requests these are. */
const SDK_VERSION = "12.19.0";
const INSTALLATIONS_VERSION = "w:0.6.25";

const STORAGE_KEY = "lumaro.firebase";
const RENEWED_BEFORE_END_MS = 3_600_000;

interface AuthToken {
  token: string;
  /** Such as "604800s". */
  expiresIn: string;
}

/** This app on this device, as the service knows it. Settings can be given to a share of all installations. */
interface Installation {
  id: string;
  refreshToken: string;
  token: string;
  endsAt: number;
}

interface Stored {
  installation?: Installation;
  /** What settings can be aimed by, such as the organization. Kept, so that the first answer of a start fits, too. */
  signals: Record<string, string>;
}

const restored: Promise<Stored> = storage
  .getItem(STORAGE_KEY)
  .then((text) => (text ? (JSON.parse(text) as Stored) : { signals: {} }))
  .catch(() => ({ signals: {} }));

function save(known: Stored): void {
  storage.setItem(STORAGE_KEY, JSON.stringify(known)).catch(() => {
    // It holds while the app is open.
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
  // The service takes 22 characters, the first of them from c to f.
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
  // The service has forgotten it.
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

/** Null takes a signal away. They count from the next fetch on. */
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
  // Nothing is set at all. Any other answer without settings isn't one, and what was in force holds.
  if (state === "NO_TEMPLATE" || state === "EMPTY_CONFIG") return {};
  throw new Error("Firebase answered without settings");
}
