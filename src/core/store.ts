import { afterNextPaint } from "#/platform/scheduling";
import { storage } from "#/platform/storage";
import { createAppStore } from "./createAppStore";
import { reportSavedStateProblem, reportWorkerFailure } from "./failureReports";
import { rootSagas } from "./rootSagas";
import { keepSessionLog } from "./savedLog/keepSessionLog";
import { createPersistor } from "./savedState/persistor";
import { takeSavedTexts } from "./savedState/savedTexts";
import { runAfterStartupCompletion } from "#/state/startupCompletion";
import { publishStore } from "#/state/storeHandle";
import { setWorkerFailureReporter } from "#/state/worker";

const { store, runSaga } = createAppStore();
export { store };

setWorkerFailureReporter(reportWorkerFailure);

/** After that the phrases and the session log are read even if the start hangs. */
const LONGEST_WAIT_FOR_FIRST_SCREEN_MS = 5000;
const firstScreenStands = () =>
  new Promise<void>((resolve) => {
    runAfterStartupCompletion(() => afterNextPaint(resolve));
    setTimeout(resolve, LONGEST_WAIT_FOR_FIRST_SCREEN_MS);
  });

/** Begins reading the saved state. */
export const persistor = createPersistor(
  store,
  storage,
  reportSavedStateProblem,
  firstScreenStands,
  takeSavedTexts(),
);
keepSessionLog({
  store,
  storage,
  report: reportSavedStateProblem,
  isSplit: persistor.restored,
  untilFirstScreen: firstScreenStands,
});
publishStore(store);
for (const saga of rootSagas) runSaga(saga);
