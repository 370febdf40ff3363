import { beginReturningUserCheck, decideLateLogin } from "#/account/session/startupLogin";
import { selectShowLiveTranslateTab } from "#/live_translate/liveTranslateSection";
import { Search } from "#/navigation/screens";
import { getUserRoles, isLiveTranslator } from "#/organization/accountRoles";
import { registerDevice } from "#/services/DeviceRegistrator";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { runAfterStartupCompletion } from "#/state/startupCompletion";
import { persistor, store } from "./store";

/** Fetches the code of the first screen. Live translation's is part of the app, other users begin with the search. */
async function fetchFirstScreen() {
  if (selectShowLiveTranslateTab(store.getState())) return;
  if (!isLiveTranslator(await getUserRoles())) Search.preload();
}

// Two gates wait for the backend before a returning user gets in. Their requests are sent now, to run side by side.
const unsubscribe = persistor.subscribe(() => {
  if (!persistor.isRestored()) return;
  unsubscribe();
  if (!selectHasEnteredApp(store.getState())) return;
  void registerDevice();
  beginReturningUserCheck();
  fetchFirstScreen().catch(() => {
    // The screen fetches it again when it is drawn.
  });
});

void persistor.restored.then(({ isLate }) => {
  if (isLate) runAfterStartupCompletion(decideLateLogin);
});
