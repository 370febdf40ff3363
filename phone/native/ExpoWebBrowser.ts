// iOS watches the page itself and returns the address that leads back to the app. On Android the page belongs to
// another app: the address reaches this one only if its manifest names it.
import type { ExpoConfig } from "expo/config";
import { emitToApp, expoModule } from "../machine/modules";
import { isIos, kept } from "../machine/phone";
import { setAppState } from "./reactNative";

/** The user's actions in the browser inside the app. */
export const browser = kept("browser", () => ({
  /** Some Android phones have no browser that opens inside an app. */
  isThere: true,
  opened: [] as string[],
  /** Gives the last address of the page, or null if the user closes it. */
  visit: async (_url: string): Promise<string | null> => null,
}));

/** Checks the manifest as the build writes it. */
function isNamedInManifest(address: string): boolean {
  Object.assign(machine.require("node:process").env, phoneSettings);
  const complete = machine.require("../../app.config.js") as (base: object) => ExpoConfig;
  const { scheme: own, ...config } = machine.require("../../app.json").expo as ExpoConfig;
  const filters = complete({ config }).android?.intentFilters ?? [];
  const named = [{ scheme: own, host: undefined }, ...filters.flatMap(({ data }) => data ?? [])];
  const [, scheme, host] = /^([^:]+):(?:\/\/([^/?#]+))?/.exec(address) ?? [];
  return named.some((one) => one.scheme === scheme && (!one.host || one.host === host));
}

async function visitOnAndroid(url: string): Promise<void> {
  setAppState("background");
  const address = await browser.visit(url);
  if (address && isNamedInManifest(address)) emitToApp("url", { url: address });
  setAppState("active");
}

expoModule("ExpoWebBrowser", () => ({
  openBrowserAsync: async (url: string) => {
    if (!browser.isThere) throw new Error("No matching browser activity found");
    browser.opened.push(url);
    if (isIos) return browser.visit(url).then(() => ({ type: "cancel" }));
    setTimeout(() => void visitOnAndroid(url), 0);
    return { type: "opened" };
  },
  ...(isIos && {
    openAuthSessionAsync: async (url: string, redirectUrl: string) => {
      browser.opened.push(url);
      const address = await browser.visit(url);
      const leadsBack = address?.split(":")[0] === redirectUrl.split(":")[0];
      return leadsBack ? { type: "success", url: address } : { type: "cancel" };
    },
    dismissBrowser: async () => ({ type: "dismiss" }),
    dismissAuthSession: () => {},
  }),
}));
