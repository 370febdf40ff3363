import { configureStore } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { withEarlyActions } from "./savedState/earlyActions";
import { withLogChanges } from "./savedLog/logChanges";
import { searchSurveyShown } from "./searchSurveyShown";
import { rootReducer } from "./sections";

const unchecked = ["popup", "entities"];
const SLOW_MS = 200;

/** Creates the store. Restoring its saved part and starting the workflows is up to `store.ts`. */
export function createAppStore() {
  const sagaMiddleware = createSagaMiddleware({ onError: (error) => console.error(error) });
  const store = configureStore({
    reducer: rootReducer,
    middleware: (getDefault) =>
      getDefault({
        // These checks run in development only. Popups hold views, and the content is too large to check each time.
        immutableCheck: { ignoredPaths: unchecked, warnAfter: SLOW_MS },
        serializableCheck: {
          ignoredPaths: unchecked,
          ignoreActions: true,
          warnAfter: SLOW_MS,
        },
      }).concat(searchSurveyShown, sagaMiddleware),
    enhancers: (getDefault) => getDefault().concat(withEarlyActions, withLogChanges),
  });
  return { store, runSaga: sagaMiddleware.run };
}
