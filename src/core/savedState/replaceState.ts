import { createAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";

/** Puts what was read from the device in the store, past all reducers. */
export const replaceState =
  createAction<(state: RootState) => RootState>("savedState/replaceState");
