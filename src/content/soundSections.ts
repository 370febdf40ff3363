import { combineReducers, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Culture, Language, PhraseTranslation } from "#/services/records";

export { startSyncingOfflineLanguages } from "#/texts/neighbourRequests";

/** The result of a sound's last download. The numbers must not change, since they are saved. */
export const DownloadStatus = {
  Waiting: 0,
  Processing: 1,
  Succeeded: 2,
  NotFound: 3,
  Failed: 4,
} as const;
export type DownloadStatus = (typeof DownloadStatus)[keyof typeof DownloadStatus];

interface DownloadedSoundsState {
  /** By culture, then by the sound's checksum. */
  downloadsByCulture: Record<Culture, Record<string, DownloadStatus>>;
}

export interface DownloadedSoundUpdate {
  culture: Culture;
  checksum: string;
  downloadStatus: DownloadStatus;
}

function setStatus(state: DownloadedSoundsState, update: DownloadedSoundUpdate) {
  state.downloadsByCulture[update.culture] ??= {};
  state.downloadsByCulture[update.culture]![update.checksum] = update.downloadStatus;
}

const initialDownloadedSounds: DownloadedSoundsState = { downloadsByCulture: {} };

const downloadedSounds = createSlice({
  name: "downloadedSounds",
  initialState: initialDownloadedSounds,
  reducers: {
    addDownloadedSound(state, { payload }: PayloadAction<{ culture: Culture; checksum: string }>) {
      setStatus(state, { ...payload, downloadStatus: DownloadStatus.Succeeded });
    },
    updateDownloadedSounds(
      state,
      { payload }: PayloadAction<{ updates: DownloadedSoundUpdate[] }>,
    ) {
      for (const update of payload.updates) setStatus(state, update);
    },
  },
});

interface OfflineLanguagesState {
  /** Downloads only the phrases in playlists and starred content, instead of all. */
  onlyDownloadPlaylistSounds: boolean;
  selectedLanguages: Language[];
}

const initialOfflineLanguages: OfflineLanguagesState = {
  onlyDownloadPlaylistSounds: true,
  selectedLanguages: [],
};

const offlineLanguages = createSlice({
  name: "offlineLanguages",
  initialState: initialOfflineLanguages,
  reducers: {
    addOfflineLanguage(state, { payload }: PayloadAction<{ language: Language }>) {
      state.selectedLanguages = [
        ...state.selectedLanguages.filter(({ id }) => id !== payload.language.id),
        payload.language,
      ];
    },
    removeOfflineLanguage(state, { payload }: PayloadAction<{ language: Language }>) {
      state.selectedLanguages = state.selectedLanguages.filter(
        ({ id }) => id !== payload.language.id,
      );
    },
    updateOfflinePlaylistOnly(
      state,
      { payload }: PayloadAction<{ onlyDownloadPlaylistSounds: boolean }>,
    ) {
      state.onlyDownloadPlaylistSounds = payload.onlyDownloadPlaylistSounds;
    },
  },
});

export const { addDownloadedSound, updateDownloadedSounds } = downloadedSounds.actions;
export const { addOfflineLanguage, removeOfflineLanguage, updateOfflinePlaylistOnly } =
  offlineLanguages.actions;

/** Starts the saga that determines which sounds of a language are missing. */
export const PREPARE_LANGUAGE_DOWNLOAD = "PREPARE_LANGUAGE_DOWNLOAD";
export const prepareLanguageDownload = (language: Language) => ({
  type: PREPARE_LANGUAGE_DOWNLOAD,
  language,
});
export type PrepareLanguageDownload = ReturnType<typeof prepareLanguageDownload>;

/** Starts the download of these phrases' sounds. */
export const LANGUAGE_DOWNLOAD_REQUEST = "LANGUAGE_DOWNLOAD_REQUEST";
export const requestLanguageDownload = (
  language: Language,
  labelsToDownload: PhraseTranslation[],
) => ({ type: LANGUAGE_DOWNLOAD_REQUEST, language, labelsToDownload });
export type LanguageDownloadRequest = ReturnType<typeof requestLanguageDownload>;

export const soundReducer = combineReducers({
  downloadedSounds: downloadedSounds.reducer,
  offlineLanguages: offlineLanguages.reducer,
});

export const selectOfflineLanguages = (state: RootState) =>
  state.sound.offlineLanguages.selectedLanguages;
export const selectOnlyDownloadPlaylistSounds = (state: RootState) =>
  state.sound.offlineLanguages.onlyDownloadPlaylistSounds;
export const selectDownloadedSounds = (state: RootState) => state.sound.downloadedSounds;

declare module "#/state/RootState" {
  interface RootState {
    sound: ReturnType<typeof soundReducer>;
  }
}
