import { beginReturningUserCheck, decideLateLogin } from "#/account/session/startupLogin";
import { selectShowLiveTranslateTab } from "#/live_translate/liveTranslateSection";
import { Search } from "#/navigation/screens";
import { getUserRoles, isLiveTranslator } from "#/organization/accountRoles";
import { registerDevice } from "#/services/DeviceRegistrator";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletion } from "#/state/startupCompletion";
import { persistor, store } from "./store";

/** Loads the code of the first screen if that is the search. The live-translate tab is part of the main bundle. */
async function fetchFirstScreen() {
  if (selectShowLiveTranslateTab(store.getState())) return;
  if (!isLiveTranslator(await getUserRoles())) Search.preload();
}

// Two start-up gates wait for the backend before a returning user gets in. Their requests are sent now, in parallel.
const unsubscribe = persistor.subscribe(() => {
  if (!persistor.isRestored()) return;
  unsubscribe();
  if (!selectHasEnteredApp(store.getState())) return;
  void registerDevice();
  beginReturningUserCheck();
  fetchFirstScreen().catch(() => {
    // The screen loads its code again when it is drawn.
  });
});

void persistor.restored.then(({ isLate }) => {
  if (isLate) runAfterStartupCompletion(decideLateLogin);
});
