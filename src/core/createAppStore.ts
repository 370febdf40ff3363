import { configureStore } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { withEarlyActions } from "./savedState/earlyActions";
import { searchSurveyShown } from "./searchSurveyShown";
import { rootReducer } from "./sections";

/** The store without its saved part and its workflows. */
export function createAppStore() {
  const sagaMiddleware = createSagaMiddleware({ onError: (error) => console.error(error) });
  const store = configureStore({
    reducer: rootReducer,
    // Sheets hold callbacks, and the phrase lists are too big to be checked at every action.
    middleware: (getDefault) =>
      getDefault({ serializableCheck: false, immutableCheck: false }).concat(
        searchSurveyShown,
        sagaMiddleware,
      ),
    enhancers: (getDefault) => getDefault().concat(withEarlyActions),
  });
  return { store, runSaga: sagaMiddleware.run };
}
