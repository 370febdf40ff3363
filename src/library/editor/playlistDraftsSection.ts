import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Playlist, PlaylistIcon } from "#/services/records";
import { accountDeleted } from "#/state/signOut";

/** What has been changed in the editor and not been saved yet. It outlives the app. */
export interface PlaylistDraft {
  /** The playlist as it was when the editor opened. */
  base: Pick<Playlist, "name" | "labels">;
  name: string;
  /** The phrases that the editor shows, in their new order. */
  labels: number[];
  removedIds: number[];
  icon?: PlaylistIcon;
}

/** Of the user who is signed in: they wait for their user's return, whatever has ended the session. */
export interface PlaylistDraftsState {
  /** By playlist. */
  drafts: Record<string, PlaylistDraft>;
  /** False while the device hasn't been asked yet. */
  isRead?: boolean;
}

const initialState: PlaylistDraftsState = { drafts: {} };

const section = createSlice({
  name: "playlistDrafts",
  initialState,
  reducers: {
    setPlaylistDraft(
      { drafts },
      { payload }: PayloadAction<{ playlistId: number; draft?: PlaylistDraft }>,
    ) {
      if (payload.draft) drafts[payload.playlistId] = payload.draft;
      else delete drafts[payload.playlistId];
    },
  },
  extraReducers: (builder) => builder.addCase(accountDeleted, () => initialState),
});

export const { setPlaylistDraft } = section.actions;
export const playlistDraftsReducer = section.reducer;

export const selectArePlaylistDraftsRead = (state: RootState) =>
  state.playlistDrafts.isRead ?? false;
export const selectPlaylistDraft = (
  state: RootState,
  playlistId: number,
): PlaylistDraft | undefined => state.playlistDrafts.drafts[playlistId];

declare module "#/state/RootState" {
  interface RootState {
    playlistDrafts: ReturnType<typeof playlistDraftsReducer>;
  }
}
