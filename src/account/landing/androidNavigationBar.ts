/*
 * Sets and resets the color of Android's navigation bar through an optional native module. On
 * other platforms, or where the module or its method is absent, both calls do nothing.
 */
import { requireOptionalNativeModule } from "expo";
import { target } from "#/platform/target";

interface NavigationBarModule {
  setColor?(color: string, isLight: boolean): void;
  resetColor?(): void;
}

const navigationBar =
  target === "android" ? requireOptionalNativeModule<NavigationBarModule>("NavigationBar") : null;

export function setAndroidNavigationBarColor(color: string, isLight = true): void {
  navigationBar?.setColor?.(color, isLight);
}

export function resetAndroidNavigationBarColor(): void {
  navigationBar?.resetColor?.();
}
