import { beginReturningUserCheck } from "#/account/session/startupLogin";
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
});
