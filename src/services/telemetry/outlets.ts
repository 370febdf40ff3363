import { EnvironmentConfig, isDevelopmentMode } from "#/services/environment";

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

/** The outside services, as far as this app uses them. */
interface TelemetryOutlets {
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
}

interface TelemetryEntry {
  service: keyof TelemetryOutlets;
  operation: string;
  args: unknown[];
}

const KEPT_ENTRIES = 500;
const isKept = isDevelopmentMode() || process.env.NODE_ENV !== "production";

/** What was sent lately, for tests and for looking at it during development. Empty in released builds. */
export const telemetryRecord: TelemetryEntry[] = [];
if (isKept) Object.assign(globalThis, { lmrTelemetry: telemetryRecord });

/** Forwards nothing: no vendor's package is built in. */
function silent<Service extends keyof TelemetryOutlets>(
  service: Service,
  operations: (keyof TelemetryOutlets[Service] & string)[],
): TelemetryOutlets[Service] {
  const keep =
    (operation: string) =>
    (...args: unknown[]) => {
      if (!isKept) return;
      telemetryRecord.push({ service, operation, args });
      if (telemetryRecord.length > KEPT_ENTRIES) telemetryRecord.shift();
    };
  return Object.fromEntries(
    operations.map((name) => [name, keep(name)]),
  ) as unknown as TelemetryOutlets[Service];
}

const silentMessaging = silent("customerIo", [
  "initialize",
  "identify",
  "clearIdentify",
  "track",
  "screen",
  "showPromptForPushNotifications",
]);

/** The services in use. A build that brings a vendor's package connects it here before the first event. */
export const outlets: TelemetryOutlets = {
  amplitude: silent("amplitude", ["init", "logEvent", "identify"]),
  firebaseAnalytics: silent("firebaseAnalytics", ["logEvent", "logScreenView", "setUserProperty"]),
  crashlytics: silent("crashlytics", ["setAttribute", "log", "recordError"]),
  performance: silent("performance", ["recordRequest"]),
  customerIo: {
    ...silentMessaging,
    async showPromptForPushNotifications() {
      await silentMessaging.showPromptForPushNotifications();
      // Without a messaging service nothing would ever be pushed, so nobody is asked.
      if (!EnvironmentConfig.CUSTOMERIO_CDP_API_KEY) return;
      const { pushPermission } = await import("#/platform/pushPermission");
      await pushPermission.request();
    },
  },
  facebook: silent("facebook", ["initializeSDK", "setAutoLogAppEventsEnabled"]),
};

export function connectTelemetry(services: Partial<TelemetryOutlets>): void {
  Object.assign(outlets, services);
}

/** Telemetry never troubles the app: whatever goes wrong in a service ends here. */
export async function unharmed(send: () => unknown): Promise<void> {
  try {
    await send();
  } catch {
    // Nobody waits for it, and nothing is tried again.
  }
}
