import { beginReturningUserCheck } from "#/account/session/startupLogin";
import { selectShowLiveTranslateTab } from "#/live_translate/liveTranslateSection";
import { Search } from "#/navigation/screens";
import { registerDevice } from "#/services/DeviceRegistrator";
import { selectHasEnteredApp } from "#/state/settingsSection";
import { persistor, store } from "./store";

// Two gates hold a returning user back until the backend has answered: let them ask at the same time, and at once.
const unsubscribe = persistor.subscribe(() => {
  if (!persistor.isRestored()) return;
  unsubscribe();
  if (!selectHasEnteredApp(store.getState())) return;
  void registerDevice();
  beginReturningUserCheck();
  // Their first screen is fetched meanwhile; the other one is there already.
  if (!selectShowLiveTranslateTab(store.getState())) Search.preload();
});
