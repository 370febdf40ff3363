import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";

/** Opens the language selector of one side, which then returns to the current screen. */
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
