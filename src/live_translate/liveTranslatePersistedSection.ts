import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/core/store";

interface LiveTranslatePersistedState {
  /** Machine translations of phrases that have no verified one, by patient language and sound checksum. */
  machineTranslationsByLanguageAndChecksum: Record<string, Record<string, string>>;
}

const initialState: LiveTranslatePersistedState = { machineTranslationsByLanguageAndChecksum: {} };

const section = createSlice({
  name: "liveTranslatePersisted",
  initialState,
  reducers: {
    addMachineTranslationByTranslationId(
      state,
      {
        payload,
      }: PayloadAction<{ checksum: string; translatedText: string; languageCode: string }>,
    ) {
      // A state saved by an older version may lack the map.
      state.machineTranslationsByLanguageAndChecksum ??= {};
      const translations = (state.machineTranslationsByLanguageAndChecksum[payload.languageCode] ??=
        {});
      translations[payload.checksum] = payload.translatedText;
    },
  },
});

export const { addMachineTranslationByTranslationId } = section.actions;
export const liveTranslatePersistedReducer = section.reducer;

export const selectMachineTranslationsByLanguageAndChecksum = (state: RootState) =>
  state.liveTranslatePersisted.machineTranslationsByLanguageAndChecksum;

/** Of one phrase, so that a row is drawn again only when its own translation changes. */
export const selectKeptMachineTranslation = (
  state: RootState,
  languageCode: string,
  checksum: string,
): string | undefined =>
  selectMachineTranslationsByLanguageAndChecksum(state)?.[languageCode]?.[checksum];
