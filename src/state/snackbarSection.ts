import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";

export interface SnackbarMessage {
  message: string;
  /** Distance above the bottom edge. Without it the notice keeps clear of the tab bar, where there is one. */
  bottomOffset?: number;
}
/** Waiting notices, by the time at which they were added. */
export type SnackbarState = Record<string, SnackbarMessage>;

const initialState: SnackbarState = {};

const snackbarSection = createSlice({
  name: "snackbar",
  initialState,
  reducers: {
    addSnackbarMessage(state, { payload }: PayloadAction<SnackbarMessage>) {
      // Two notices can be added in the same millisecond.
      const last = Math.max(0, ...Object.keys(state).map(Number));
      state[String(Math.max(Date.now(), last + 1))] = {
        message: payload.message,
        bottomOffset: payload.bottomOffset,
      };
    },
    removeSnackbarMessage(state, { payload }: PayloadAction<string>) {
      delete state[payload];
    },
  },
});

export const { addSnackbarMessage, removeSnackbarMessage } = snackbarSection.actions;
export const snackbarReducer = snackbarSection.reducer;

export const selectSnackbarMessages = (state: RootState) => state.snackbar;

declare module "#/state/RootState" {
  interface RootState {
    snackbar: ReturnType<typeof snackbarReducer>;
  }
}
