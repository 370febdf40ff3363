import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/core/store";
import type { Playlist, PlaylistIcon } from "#/services/records";
import { signOut } from "#/state/signOut";

/** What has been changed in the editor and not been saved yet. It outlives a reload. */
export interface PlaylistDraft {
  /** The playlist as it was when the editor opened. */
  base: Pick<Playlist, "name" | "labels">;
  name: string;
  /** The phrases that the editor shows, in their new order. */
  labels: number[];
  removedIds: number[];
  icon?: PlaylistIcon;
}

/** By playlist, and saved one by one: another tab must not write over them. */
const initialState: Record<number, PlaylistDraft> = {};

const section = createSlice({
  name: "playlistDrafts",
  initialState,
  reducers: {
    setPlaylistDraft(
      drafts,
      { payload }: PayloadAction<{ playlistId: number; draft?: PlaylistDraft }>,
    ) {
      if (payload.draft) drafts[payload.playlistId] = payload.draft;
      else delete drafts[payload.playlistId];
    },
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const { setPlaylistDraft } = section.actions;
export const playlistDraftsReducer = section.reducer;

export const selectPlaylistDraft = (
  state: RootState,
  playlistId: number,
): PlaylistDraft | undefined => state.playlistDrafts[playlistId];
