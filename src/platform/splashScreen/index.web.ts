import type { SplashScreen } from "./types";

/** What the page that hosts the app may define to draw a splash screen of its own. */
type Page = { showSplashScreen?: boolean; hideSplashScreen?: () => void };

export const splashScreen = {
  keep: () => {},
  hide: () => {
    const page = window as Page;
    page.showSplashScreen = false;
    page.hideSplashScreen?.();
  },
} satisfies SplashScreen;
