import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { setActiveTargetLocale, setUserLocale } from "#/state/settingsSection";
import type { RootState } from "#/state/RootState";
import type { Culture } from "#/services/records";

export interface RecentlyUsedPlaylistEntry {
  /** "external": a personal playlist or a clinic's shared one. */
  type: "contentGroup" | "external";
  id: number;
}
export type LibraryDisplayMode = "rows" | "cards";

interface PersonalizationState {
  recentTargetLanguages: Culture[];
  recentUserLanguages: Culture[];
  recentlyUsedPlaylists: RecentlyUsedPlaylistEntry[];
  libraryDisplayMode: LibraryDisplayMode;
}

const MOST_RECENT_PLAYLISTS = 15;

const initialState: PersonalizationState = {
  recentTargetLanguages: [],
  recentUserLanguages: [],
  recentlyUsedPlaylists: [],
  libraryDisplayMode: "rows",
};

const updatedRecentLanguages = (
  languages: readonly Culture[],
  chosen: Culture,
  maxLength = 3,
): Culture[] => [
  chosen,
  ...languages.filter((language) => language !== chosen).slice(0, maxLength - 1),
];

/** Recently used content on this device, of all users. */
const section = createSlice({
  name: "personalization",
  initialState,
  reducers: {
    setRecentlyUsedPlaylist(
      state,
      { payload: { playlist } }: PayloadAction<{ playlist: RecentlyUsedPlaylistEntry }>,
    ) {
      const others = state.recentlyUsedPlaylists.filter(
        ({ type, id }) => type !== playlist.type || id !== playlist.id,
      );
      state.recentlyUsedPlaylists = [playlist, ...others.slice(0, MOST_RECENT_PLAYLISTS - 1)];
    },
    addRecentTargetLanguage(state, { payload }: PayloadAction<Culture>) {
      state.recentTargetLanguages = updatedRecentLanguages(state.recentTargetLanguages, payload);
    },
    setLibraryDisplayMode(state, { payload }: PayloadAction<LibraryDisplayMode>) {
      state.libraryDisplayMode = payload;
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(setActiveTargetLocale, (state, { payload }) => {
        if (payload)
          state.recentTargetLanguages = updatedRecentLanguages(
            state.recentTargetLanguages,
            payload,
          );
      })
      .addCase(setUserLocale, (state, { payload }) => {
        if (payload.newCulture)
          state.recentUserLanguages = updatedRecentLanguages(
            state.recentUserLanguages,
            payload.newCulture,
          );
      }),
});

export const { setRecentlyUsedPlaylist, addRecentTargetLanguage, setLibraryDisplayMode } =
  section.actions;
export const personalizationReducer = section.reducer;

export const selectLibraryDisplayMode = (state: RootState): LibraryDisplayMode =>
  state.personalization.libraryDisplayMode ?? "rows";

declare module "#/state/RootState" {
  interface RootState {
    personalization: ReturnType<typeof personalizationReducer>;
  }
}
