import { requireOptionalNativeModule } from "expo";
import { target } from "#/platform/target";
import type { NavigationBar } from "./types";

const navigationBar =
  target === "android"
    ? requireOptionalNativeModule<{
        setColor?(color: string, isLight: boolean): void;
        resetColor?(): void;
      }>("NavigationBar")
    : null;

export const { setAndroidNavigationBarColor, resetAndroidNavigationBarColor } = {
  setAndroidNavigationBarColor: (color, isLight = true) =>
    navigationBar?.setColor?.(color, isLight),
  resetAndroidNavigationBarColor: () => navigationBar?.resetColor?.(),
} satisfies NavigationBar;
