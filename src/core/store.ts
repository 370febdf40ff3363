import { storage } from "#/platform/storage";
import { createAppStore } from "./createAppStore";
import { reportSavedStateProblem, reportWorkerFailure } from "./failureReports";
import { rootSagas } from "./rootSagas";
import { createPersistor } from "./savedState/persistor";
import type { rootReducer } from "./sections";
import { publishStore } from "./state/storeHandle";
import { setWorkerFailureReporter } from "./state/worker";

export type RootState = ReturnType<typeof rootReducer>;
export type AppStore = ReturnType<typeof createAppStore>["store"];
export type AppDispatch = AppStore["dispatch"];

const { store, runSaga } = createAppStore();
export { store };

setWorkerFailureReporter(reportWorkerFailure);
/** From here on the saved state is being read. */
export const persistor = createPersistor(store, storage, reportSavedStateProblem);
publishStore(store);
for (const saga of rootSagas) runSaga(saga);
