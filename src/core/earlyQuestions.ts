import { beginReturningUserCheck, decideLateLogin } from "#/account/session/startupLogin";
import { selectShowLiveTranslateTab } from "#/live_translate/liveTranslateSection";
import { Search } from "#/navigation/screens";
import { getUserRoles, isLiveTranslator } from "#/organization/accountRoles";
import { registerDevice } from "#/services/DeviceRegistrator";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletion } from "#/state/startupCompletion";
import { persistor, store } from "./store";

/** Live translation comes with the app. Whoever doesn't have it begins with another screen. */
async function fetchFirstScreen() {
  if (selectShowLiveTranslateTab(store.getState())) return;
  if (!isLiveTranslator(await getUserRoles())) Search.preload();
}

// Two gates hold a returning user back until the backend has answered: let them ask at the same time, and at once.
const unsubscribe = persistor.subscribe(() => {
  if (!persistor.isRestored()) return;
  unsubscribe();
  if (!selectHasEnteredApp(store.getState())) return;
  void registerDevice();
  beginReturningUserCheck();
  fetchFirstScreen().catch(() => {
    // It is fetched when it is drawn.
  });
});

void persistor.restored.then(({ isLate }) => {
  if (isLate) runAfterStartupCompletion(decideLateLogin);
});
