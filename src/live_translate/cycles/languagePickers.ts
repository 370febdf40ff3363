import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";

/** Opens the choice of one side's language over the screen that asks, to which it leads back. */
export function openLanguagePicker(navigation: AppNavigation, role: LiveTranslateRole): void {
  if (role === LiveTranslateRole.Driver) {
    navigation.navigate(Routes.LiveTranslateSourceLanguageSelector);
    return;
  }
  const isInTab = navigation
    .getState()
    .routeNames.includes(Routes.LiveTranslateTargetLanguageSelector as never);
  navigation.navigate(
    isInTab ? Routes.LiveTranslateTargetLanguageSelector : Routes.TargetLanguageSelector,
  );
}
