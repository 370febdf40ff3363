import { createSlice, type PayloadAction } from "@reduxjs/toolkit";

export interface SnackbarMessage {
  message: string;
  /** Distance above the bottom edge; none places the notice above the tab bar. */
  bottomOffset?: number;
}
/** Waiting notices by the moment they were added. */
export type SnackbarState = Record<string, SnackbarMessage>;

const initialState: SnackbarState = {};

const snackbarSection = createSlice({
  name: "snackbar",
  initialState,
  reducers: {
    addSnackbarMessage(state, { payload }: PayloadAction<SnackbarMessage>) {
      state[String(Date.now())] = { message: payload.message, bottomOffset: payload.bottomOffset };
    },
    removeSnackbarMessage(state, { payload }: PayloadAction<string>) {
      delete state[payload];
    },
  },
});

export const { addSnackbarMessage, removeSnackbarMessage } = snackbarSection.actions;
export const snackbarReducer = snackbarSection.reducer;
