import { createSelector, createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import type { Id, Playlist } from "#/services/records";
import { signOut } from "#/state/signOut";

type PersonalPlaylist = Playlist;
export type ClinicPlaylist = Playlist;

/** The most personal playlists that a user may have. */
export const playlistLimitation = 50;
export const playlistNameMaxLength = 50;

interface PlaylistsState {
  devicePlaylists: PersonalPlaylist[];
  clinicPlaylists: ClinicPlaylist[];
  /** The clinic that `clinicPlaylists` belong to. Missing in what earlier versions saved. */
  clinicPlaylistsOwner?: Id;
  isFetchingPersonalPlaylists?: boolean;
  /** They have been fetched once. Before that, an empty list doesn't mean that there are none. */
  arePersonalPlaylistsKnown?: boolean;
  isFetchingClinicPlaylists?: boolean;
}

const initialState: PlaylistsState = { devicePlaylists: [], clinicPlaylists: [] };

const without = (playlists: Playlist[], removedId: number) =>
  playlists.filter(({ id }) => id !== removedId);
const replaceIn = (playlists: Playlist[], changed: Playlist) =>
  playlists.map((playlist) => (playlist.id === changed.id ? changed : playlist));

const section = createSlice({
  name: "playlists",
  initialState,
  reducers: {
    setPersonalPlaylists(state, { payload }: PayloadAction<PersonalPlaylist[]>) {
      state.devicePlaylists = payload;
      state.isFetchingPersonalPlaylists = false;
    },
    /** `clinicId` is given with fetched playlists. Without it, the stored ones are put in another order. */
    setClinicPlaylists: {
      reducer(
        state,
        { payload, meta }: PayloadAction<ClinicPlaylist[], string, { clinicId?: Id }>,
      ) {
        state.clinicPlaylists = payload;
        state.isFetchingClinicPlaylists = false;
        if (meta.clinicId !== undefined) state.clinicPlaylistsOwner = meta.clinicId;
      },
      prepare: (payload: ClinicPlaylist[], clinicId?: Id) => ({ payload, meta: { clinicId } }),
    },
    addPlaylist(state, { payload }: PayloadAction<PersonalPlaylist>) {
      state.devicePlaylists = [...without(state.devicePlaylists, payload.id), payload];
    },
    addClinicPlaylist(state, { payload }: PayloadAction<ClinicPlaylist>) {
      state.clinicPlaylists = [...without(state.clinicPlaylists, payload.id), payload];
    },
    removePlaylist(state, { payload }: PayloadAction<PersonalPlaylist["id"]>) {
      state.devicePlaylists = without(state.devicePlaylists, payload);
    },
    removeClinicPlaylist(state, { payload }: PayloadAction<ClinicPlaylist["id"]>) {
      state.clinicPlaylists = without(state.clinicPlaylists, payload);
    },
    updatePlaylist(state, { payload }: PayloadAction<PersonalPlaylist>) {
      state.devicePlaylists = replaceIn(state.devicePlaylists, payload);
    },
    updateClinicPlaylist(state, { payload }: PayloadAction<ClinicPlaylist>) {
      state.clinicPlaylists = replaceIn(state.clinicPlaylists, payload);
    },
    fetchPersonalPlaylists(state) {
      state.isFetchingPersonalPlaylists = true;
    },
    fetchClinicPlaylists(state, _action: PayloadAction<Id>) {
      state.isFetchingClinicPlaylists = true;
    },
    fetchPersonalPlaylistsSucceeded(state) {
      state.isFetchingPersonalPlaylists = false;
      state.arePersonalPlaylistsKnown = true;
    },
    fetchPersonalPlaylistsFailed(state) {
      state.isFetchingPersonalPlaylists = false;
    },
    fetchClinicPlaylistsSucceeded(state) {
      state.isFetchingClinicPlaylists = false;
    },
    fetchClinicPlaylistsFailed(state) {
      state.isFetchingClinicPlaylists = false;
    },
  },
  extraReducers: (builder) => builder.addCase(signOut, () => initialState),
});

export const {
  setPersonalPlaylists,
  setClinicPlaylists,
  addPlaylist,
  addClinicPlaylist,
  removePlaylist,
  removeClinicPlaylist,
  updatePlaylist,
  updateClinicPlaylist,
  fetchPersonalPlaylists,
  fetchClinicPlaylists,
  fetchPersonalPlaylistsSucceeded,
  fetchPersonalPlaylistsFailed,
  fetchClinicPlaylistsSucceeded,
  fetchClinicPlaylistsFailed,
} = section.actions;
export const playlistsReducer = section.reducer;

export const selectDevicePlaylistsRaw = (state: RootState) =>
  state.entities.playlists.devicePlaylists;
export const selectClinicPlaylistsRaw = (state: RootState) =>
  state.entities.playlists.clinicPlaylists;
/** The user's playlists, the oldest first. */
export const selectDevicePlaylists = createSelector([selectDevicePlaylistsRaw], (playlists) =>
  [...playlists].sort((a, b) => a.id - b.id),
);
const none: ClinicPlaylist[] = [];
/** Empty while the stored playlists belong to another clinic than the current one. */
export function selectClinicPlaylists(state: RootState): ClinicPlaylist[] {
  const owner = state.entities.playlists.clinicPlaylistsOwner;
  return owner !== undefined && owner !== state.account.currentClinic?.id
    ? none
    : selectClinicPlaylistsRaw(state);
}
/** Whether the current clinic's playlists have been fetched, in this run of the app or an earlier one. */
export function selectAreClinicPlaylistsKnown(state: RootState): boolean {
  const clinicId = state.account.currentClinic?.id;
  return clinicId === undefined || state.entities.playlists.clinicPlaylistsOwner === clinicId;
}
export const selectFetchingPersonalPlaylists = (state: RootState) =>
  state.entities.playlists.isFetchingPersonalPlaylists;
export const selectFetchingClinicPlaylists = (state: RootState) =>
  state.entities.playlists.isFetchingClinicPlaylists;

export interface FoundPlaylist {
  playlist: Playlist;
  isClinicPlaylist: boolean;
}

const selectPlaylistsById = createSelector(
  [selectDevicePlaylistsRaw, selectClinicPlaylists],
  (personal, clinic) => {
    const byId = new Map<number, FoundPlaylist>();
    for (const playlist of clinic) byId.set(playlist.id, { playlist, isClinicPlaylist: true });
    for (const playlist of personal) byId.set(playlist.id, { playlist, isClinicPlaylist: false });
    return byId;
  },
);

/** Finds a personal or a clinic playlist: the two share one series of ids. */
export const selectPlaylistById = (
  state: RootState,
  id: number | undefined,
): FoundPlaylist | undefined => (id === undefined ? undefined : selectPlaylistsById(state).get(id));

declare module "#/state/RootState" {
  interface EntitiesState {
    playlists: ReturnType<typeof playlistsReducer>;
  }
}
