import * as Sentry from "@sentry/react-native";
import { isWebBuild, target } from "#/platform/target";
import { appVersion } from "#/services/deviceInfo";
import type { TelemetryOutlets } from "#/services/telemetry/outlets";

/** These integrations would send the addresses of the page and of requests, the console and the names of pressed buttons. */
const tellingTooMuch = new Set(["Breadcrumbs", "HttpContext", "BrowserApiErrors"]);

/** The message of a syntax error quotes the parsed text, which may be a patient's words. */
function withoutQuotes(event: Sentry.ErrorEvent): Sentry.ErrorEvent {
  for (const error of event.exception?.values ?? [])
    if (error.type === "SyntaxError") error.value = "";
  return event;
}

const options: Sentry.ReactNativeOptions & { enableNetworkBreadcrumbs: boolean } = {
  dsn: process.env.EXPO_PUBLIC_SENTRY_DSN,
  // On phones the package uses the name under which the build has uploaded the source maps.
  release: isWebBuild ? `lumaro@${appVersion}` : undefined,
  initialScope: { tags: { target } },
  sendClientReports: false,
  enableAutoSessionTracking: false,
  // Otherwise iPhones would count all drawn frames, which isn't used.
  enableAutoPerformanceTracing: false,
  integrations: (usual) => usual.filter(({ name }) => !tellingTooMuch.has(name)),
  beforeSend: withoutQuotes,
  // On iPhones the native code would add the addresses of requests, which may contain search queries.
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
