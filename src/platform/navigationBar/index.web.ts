import type { NavigationBar } from "./types";

export const { setAndroidNavigationBarColor, resetAndroidNavigationBarColor } = {
  setAndroidNavigationBarColor: () => {},
  resetAndroidNavigationBarColor: () => {},
} satisfies NavigationBar as NavigationBar;
