import { isDevelopmentMode } from "#/services/environment";
import { type RemoteConfigClient, remoteConfigClient } from "#/services/remoteConfigClient";
import { runAfterStartupCompletionInteractions } from "#/state/startupCompletion";

type Properties = Record<string, unknown>;
type Done = void | Promise<void>;

interface HttpMetric {
  address: string;
  method: string;
  connection: string;
  responseCode: number;
  contentType: string | null;
  payloadSize: number;
  durationMs: number;
}

/** The operations of the outside services that the app uses. */
export interface TelemetryOutlets {
  amplitude: {
    init(key: string): Done;
    logEvent(name: string, properties?: Properties): Done;
    /** null clears the property. */
    identify(property: string, value: string | number | boolean | null): Done;
  };
  firebaseAnalytics: {
    logEvent(name: string, parameters: Properties): Done;
    logScreenView(parameters: Properties): Done;
    setUserProperty(name: string, value: string | null): Done;
  };
  crashlytics: {
    setAttribute(name: string, value: string): Done;
    log(line: string): Done;
    recordError(error: Error, name?: string): Done;
  };
  performance: { recordRequest(metric: HttpMetric): Done };
  customerIo: {
    initialize(settings: Properties): Done;
    identify(userId: string, traits: Properties): Done;
    clearIdentify(): Done;
    track(name: string, properties?: Properties): Done;
    screen(name: string): Done;
    showPromptForPushNotifications(): Done;
  };
  facebook: { initializeSDK(): Done; setAutoLogAppEventsEnabled(isOn: boolean): Done };
  remoteConfig: RemoteConfigClient;
}

interface TelemetryEntry {
  service: keyof TelemetryOutlets;
  operation: string;
  args: unknown[];
}

const KEPT_ENTRIES = 500;
const isKept = isDevelopmentMode() || process.env.NODE_ENV !== "production";

/** The latest calls, for tests and development. Empty in released builds. */
export const telemetryRecord: TelemetryEntry[] = [];
if (isKept) Object.assign(globalThis, { lmrTelemetry: telemetryRecord });

type Operations = Record<string, (...args: unknown[]) => unknown>;

let standing: Promise<void> | undefined;
const firstScreen = () =>
  (standing ??= new Promise((resolve) => {
    runAfterStartupCompletionInteractions(() => resolve());
  }));

/**
 * Creates the access to a service. `connect` loads its code after the first screen, even if the service isn't called:
 * the code also sends messages of the last run, and reports crashes.
 */
function outlet<Service extends keyof TelemetryOutlets>(
  service: Service,
  operations: (keyof TelemetryOutlets[Service] & string)[],
  connect?: () => Promise<TelemetryOutlets[Service]>,
): TelemetryOutlets[Service] {
  let connecting: Promise<TelemetryOutlets[Service]> | undefined;
  const load = () =>
    (connecting ??= connect?.().catch((error: unknown) => {
      connecting = undefined;
      throw error;
    }));
  if (connect) void firstScreen().then(() => unharmed(load));

  const perform = async (operation: string, args: unknown[]) => {
    if (isKept) telemetryRecord.push({ service, operation, args });
    if (telemetryRecord.length > KEPT_ENTRIES) telemetryRecord.shift();
    if (!connect) return;
    // Errors are reported at once, since they may be the reason why the first screen doesn't appear.
    if (service !== "crashlytics") await firstScreen();
    await ((await load()) as unknown as Operations)[operation]?.(...args);
  };
  return Object.fromEntries(
    operations.map((name) => [name, (...args: unknown[]) => perform(name, args)]),
  ) as unknown as TelemetryOutlets[Service];
}

/**
 * The outside services. The full names of the settings stand in the conditions, so that the bundler leaves out the code
 * of services without a key. Other services can be connected by `connectTelemetry`, before the first event.
 */
export const outlets: TelemetryOutlets = {
  amplitude: outlet(
    "amplitude",
    ["init", "logEvent", "identify"],
    process.env.EXPO_PUBLIC_AMPLITUDE_KEY
      ? async () => (await import("./connections/amplitude")).amplitude
      : undefined,
  ),
  firebaseAnalytics: outlet("firebaseAnalytics", ["logEvent", "logScreenView", "setUserProperty"]),
  crashlytics: outlet(
    "crashlytics",
    ["setAttribute", "log", "recordError"],
    process.env.EXPO_PUBLIC_SENTRY_DSN
      ? async () => (await import("./connections/crashReports")).crashReports
      : undefined,
  ),
  performance: outlet("performance", ["recordRequest"]),
  customerIo: outlet(
    "customerIo",
    [
      "initialize",
      "identify",
      "clearIdentify",
      "track",
      "screen",
      "showPromptForPushNotifications",
    ],
    process.env.EXPO_PUBLIC_CUSTOMERIO_CDP_API_KEY
      ? async () => (await import("./connections/customerIo")).customerIo
      : undefined,
  ),
  facebook: outlet("facebook", ["initializeSDK", "setAutoLogAppEventsEnabled"]),
  remoteConfig: remoteConfigClient,
};

export function connectTelemetry(services: Partial<TelemetryOutlets>): void {
  Object.assign(outlets, services);
}

/** Ignores all errors of a service, so that telemetry never affects the app. */
export async function unharmed(send: () => unknown): Promise<void> {
  try {
    await send();
  } catch {
    // The event is lost.
  }
}
