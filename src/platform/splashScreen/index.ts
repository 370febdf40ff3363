/*
 * Passes both calls on to Expo without waiting, and drops their rejections so none goes unhandled.
 */
import * as ExpoSplashScreen from "expo-splash-screen";
import type { SplashScreen } from "./types";

export const splashScreen = {
  keep: () => void ExpoSplashScreen.preventAutoHideAsync().catch(() => undefined),
  hide: () => void ExpoSplashScreen.hideAsync().catch(() => undefined),
} satisfies SplashScreen;
