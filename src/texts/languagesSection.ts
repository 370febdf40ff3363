import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Language } from "#/services/records";
import { selectUserLanguage } from "#/state/settingsSection";
import { DEFAULT_LOCALE } from "./appText";
import { storeByCulture } from "./storeByCulture";

/** Language lists, by the culture in which their names are written. */
export type LanguagesState = Record<string, Language[]>;

const initialState: LanguagesState = {};

const section = createSlice({
  name: "languages",
  initialState,
  reducers: {
    setLanguages(state, { payload }: PayloadAction<{ culture: string; languages: Language[] }>) {
      if (payload.languages.length === 0 && state[payload.culture]) return state;
      return storeByCulture(state, payload.culture, payload.languages);
    },
    fetchLanguages(
      _state,
      _action: PayloadAction<{
        culture: string;
        retryCount?: number;
        shouldSetTargetLanguage: boolean;
      }>,
    ) {},
  },
});

export const { setLanguages, fetchLanguages } = section.actions;
export const languagesReducer = section.reducer;

export const selectLanguages = (state: RootState): LanguagesState => state.entities.languages;

/** All languages, with their names in the app's language or else in English. */
export function selectSpokenLanguages(state: RootState): Language[] | undefined {
  const lists = selectLanguages(state);
  const own = lists[selectUserLanguage(state)?.languageCode ?? ""];
  return own?.length ? own : lists[DEFAULT_LOCALE];
}

declare module "#/state/RootState" {
  interface EntitiesState {
    languages: ReturnType<typeof languagesReducer>;
  }
}
