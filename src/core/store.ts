import { configureStore } from "@reduxjs/toolkit";
import { publishStore } from "./state/storeHandle";
import { rootReducer } from "./sections";

export const store = configureStore({
  reducer: rootReducer,
  middleware: (getDefault) => getDefault({ serializableCheck: false, immutableCheck: false }),
});

export type AppStore = typeof store;
export type RootState = ReturnType<typeof rootReducer>;
export type AppDispatch = AppStore["dispatch"];

publishStore(store);
