import type { RootState } from "#/state/RootState";
import { selectUserLocale, selectUserSelectedUserLocale } from "#/state/settingsSection";
import { device } from "#/platform/device";
import { DEFAULT_LOCALE } from "./appText";

/** The culture whose content is kept current: the one that the user has chosen, else the last one, else the device's. */
export const selectActiveCulture = (state: RootState): string =>
  selectUserSelectedUserLocale(state) ||
  selectUserLocale(state) ||
  device.preferredLocales()[0]?.languageTag ||
  DEFAULT_LOCALE;
