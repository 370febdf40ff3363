import { isPhone } from "#/platform/target";
import type { ManagedConfiguration } from "./types";

const KEY = "managedConfiguration";

type Page = { __managedConfiguration?: unknown };

/**
 * No device management reaches a browser. The phone app tried out in one takes the place of a managed
 * device with a value on `window` or a JSON text in the local storage; the web build never looks there.
 */
export const managedConfiguration = {
  read: async () => {
    if (!isPhone) return {};
    const given = (window as Page).__managedConfiguration;
    return given ?? JSON.parse(localStorage.getItem(KEY) ?? "{}");
  },
} satisfies ManagedConfiguration;
