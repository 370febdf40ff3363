import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";

/** The score is kept as well, since the organization's threshold may change. */
export interface KeptMachineTranslation {
  translatedText: string;
  accuracyScore?: number;
}

interface LiveTranslatePersistedState {
  /**
   * Machine translations of phrases that have no verified one, by patient language and sound checksum. Older
   * versions kept the text alone.
   */
  machineTranslationsByLanguageAndChecksum: Record<
    string,
    Record<string, KeptMachineTranslation | string>
  >;
}

const initialState: LiveTranslatePersistedState = { machineTranslationsByLanguageAndChecksum: {} };

const section = createSlice({
  name: "liveTranslatePersisted",
  initialState,
  reducers: {
    addMachineTranslationByTranslationId(
      state,
      {
        payload: { checksum, languageCode, ...translation },
      }: PayloadAction<KeptMachineTranslation & { checksum: string; languageCode: string }>,
    ) {
      // A state saved by an older version may lack the map.
      state.machineTranslationsByLanguageAndChecksum ??= {};
      const translations = (state.machineTranslationsByLanguageAndChecksum[languageCode] ??= {});
      translations[checksum] = translation;
    },
  },
});

export const { addMachineTranslationByTranslationId } = section.actions;
export const liveTranslatePersistedReducer = section.reducer;

const selectMachineTranslationsByLanguageAndChecksum = (state: RootState) =>
  state.liveTranslatePersisted.machineTranslationsByLanguageAndChecksum;

/** The translation of one phrase, so that a row renders again only when its own translation changes. */
export const selectKeptMachineTranslation = (
  state: RootState,
  languageCode: string,
  checksum: string,
): KeptMachineTranslation | string | undefined =>
  selectMachineTranslationsByLanguageAndChecksum(state)?.[languageCode]?.[checksum];

declare module "#/state/RootState" {
  interface RootState {
    liveTranslatePersisted: ReturnType<typeof liveTranslatePersistedReducer>;
  }
}
