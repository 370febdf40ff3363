/*
 * Passes screens, user properties and events to Firebase Analytics, and reads remote settings by
 * key. Names of properties and events become snake case on the way. Screens and properties go
 * through unharmed, while trackEvent lets a failure reach its caller, which has to deal with it.
 */
import { getRemoteConfigValue, type RemoteConfigValue } from "#/services/remoteConfig";
import { outlets, unharmed } from "#/services/telemetry/outlets";
import { loggedRouteParams } from "#/services/telemetry/routeData";
import {
  setAnalyticsUserProperty,
  setRemoteConfigUserProperty,
} from "#/services/telemetry/targetingProperties";

/** "TranslationLog" becomes "translation_log". A name with "_" is only lower-cased. */
function toSnakeCase(name: string): string {
  if (name.includes("_")) return name.toLowerCase();
  // Each capital gets an underscore of its own, so "TCAcceptLog" becomes "_t_c_accept_log", and
  // the last step removes the leading one.
  return name.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`).replace(/^_/, "");
}

/** The analytics service takes names of up to 40 characters. */
export const cutName = (name: string): string => (name.length > 40 ? name.slice(0, 39) : name);

/** Remote settings can depend on these, so they are fetched again after a change. */
const targetingProperties = new Set(["organization_name", "organization_id"]);

export const FirebaseServices = {
  analytics: {
    trackScreen(name: string, extraParameters?: object): Promise<void> {
      const parameters = {
        screen_class: name,
        screen_name: name,
        ...loggedRouteParams(extraParameters),
      };
      return unharmed(() => outlets.firebaseAnalytics.logScreenView(parameters));
    },
    trackProperty(
      name: string,
      value: string | number | boolean | null | undefined,
    ): Promise<void> {
      // Converted before the lookup, because the set holds snake case names: "OrganizationId" is
      // found as "organization_id" and causes a new fetch, while "TextScale" is only set.
      const property = toSnakeCase(name);
      return unharmed(() =>
        targetingProperties.has(property)
          ? setRemoteConfigUserProperty(property, value, { triggerRefetch: true })
          : setAnalyticsUserProperty(property, value),
      );
    },
    async trackEvent(name: string, parameters: Record<string, unknown> = {}): Promise<void> {
      await outlets.firebaseAnalytics.logEvent(toSnakeCase(name), parameters);
    },
  },
  remoteConfig: {
    getRemoteValue: (key: string): RemoteConfigValue => getRemoteConfigValue(key),
  },
};
