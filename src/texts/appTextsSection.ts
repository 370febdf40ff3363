import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { AppText } from "#/services/records";
import { storeByCulture } from "./storeByCulture";

/** App texts by culture and name. */
export type AppTextsState = Record<string, Record<string, AppText>>;

const initialState: AppTextsState = {};

const section = createSlice({
  name: "appTexts",
  initialState,
  reducers: {
    setAppTexts(state, { payload }: PayloadAction<{ culture: string; appTexts: AppText[] }>) {
      // Every language has texts, so an empty list is wrong and would leave the app without any.
      if (payload.appTexts.length === 0 && state[payload.culture]) return state;
      const byName = Object.fromEntries(payload.appTexts.map((text) => [text.name, text]));
      return storeByCulture(state, payload.culture, byName);
    },
    fetchAppTexts(
      _state,
      _action: PayloadAction<{
        culture: string;
        shouldSetUserLocale: boolean;
        retryCount?: number;
        showErrorOnFailure?: boolean;
      }>,
    ) {},
  },
});

export const { setAppTexts, fetchAppTexts } = section.actions;
export const appTextsReducer = section.reducer;

export const selectAppTexts = (state: RootState): AppTextsState => state.entities.appTexts;

declare module "#/state/RootState" {
  interface EntitiesState {
    appTexts: ReturnType<typeof appTextsReducer>;
  }
}
