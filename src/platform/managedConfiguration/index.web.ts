import { isPhone } from "#/platform/target";
import type { ManagedConfiguration } from "./types";

const KEY = "managedConfiguration";

type Page = { __managedConfiguration?: unknown };

/**
 * Browsers aren't managed. To try the phone app there, the configuration can be set on `window` or as a JSON text in
 * the local storage; the web build ignores both.
 */
export const managedConfiguration = {
  read: async () => {
    if (!isPhone) return {};
    const given = (window as Page).__managedConfiguration;
    return given ?? JSON.parse(localStorage.getItem(KEY) ?? "{}");
  },
} satisfies ManagedConfiguration;
