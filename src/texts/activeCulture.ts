import type { RootState } from "#/state/RootState";
import { selectUserLocale, selectUserSelectedUserLocale } from "#/state/settingsSection";
import { device } from "#/platform/device";
import { DEFAULT_LOCALE } from "./appText";

/** The culture whose content is kept up to date: the chosen one, the known one, the device's. */
export const selectActiveCulture = (state: RootState): string =>
  selectUserSelectedUserLocale(state) ||
  selectUserLocale(state) ||
  device.preferredLocales()[0]?.languageTag ||
  DEFAULT_LOCALE;
