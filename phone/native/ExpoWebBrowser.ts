import { expoModule } from "../machine/modules";
import { kept } from "../machine/phone";

type Visit = (url: string, redirectUrl: string | null) => Promise<{ type: string; url?: string }>;

/** What the user does in the browser inside the app. A journey puts its own visit here. */
export const browser = kept("browser", () => ({
  visited: [] as string[],
  visit: (async () => ({ type: "cancel" })) as Visit,
}));

const open = (url: string, redirectUrl: string | null = null) => {
  browser.visited.push(url);
  return browser.visit(url, redirectUrl);
};

expoModule("ExpoWebBrowser", () => ({
  openBrowserAsync: (url: string) => open(url),
  openAuthSessionAsync: (url: string, redirectUrl: string | null) => open(url, redirectUrl),
  dismissBrowser: async () => ({ type: "dismiss" }),
  dismissAuthSession: () => {},
  warmUpAsync: async () => ({}),
  coolDownAsync: async () => ({}),
  mayInitWithUrlAsync: async () => ({}),
  getCustomTabsSupportingBrowsersAsync: async () => ({
    browserPackages: ["com.android.chrome"],
    servicePackages: [],
  }),
}));
