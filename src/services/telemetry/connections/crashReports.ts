import * as Sentry from "@sentry/react-native";
import { isWebBuild, target } from "#/platform/target";
import { appVersion } from "#/services/deviceInfo";
import type { TelemetryOutlets } from "#/services/telemetry/outlets";

/** They would send along the page's address, those of requests, the console and the names of pressed buttons. */
const tellingTooMuch = new Set(["Breadcrumbs", "HttpContext", "BrowserApiErrors"]);

/** A parser's message quotes what it read, which can be what a patient said. */
function withoutQuotes(event: Sentry.ErrorEvent): Sentry.ErrorEvent {
  for (const error of event.exception?.values ?? [])
    if (error.type === "SyntaxError") error.value = "";
  return event;
}

const options: Sentry.ReactNativeOptions & { enableNetworkBreadcrumbs: boolean } = {
  dsn: process.env.EXPO_PUBLIC_SENTRY_DSN,
  // On phones the package takes the name under which the build uploads its source maps.
  release: isWebBuild ? `lumaro@${appVersion}` : undefined,
  initialScope: { tags: { target } },
  sendClientReports: false,
  enableAutoSessionTracking: false,
  // Keeps iPhones from counting every drawn frame, which nothing here uses.
  enableAutoPerformanceTracing: false,
  integrations: (usual) => usual.filter(({ name }) => !tellingTooMuch.has(name)),
  beforeSend: withoutQuotes,
  // An iPhone's native half would note the addresses of requests, which can hold what was searched for.
  enableNetworkBreadcrumbs: false,
};
Sentry.init(options);

export const crashReports: TelemetryOutlets["crashlytics"] = {
  setAttribute: (name, value) => Sentry.setTag(name, value),
  log: (message) => Sentry.addBreadcrumb({ message }),
  recordError(error, name) {
    if (name) error.name = name;
    Sentry.captureException(error);
  },
};
