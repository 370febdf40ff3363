import type { RootState } from "#/state/RootState";
import type { Answer } from "#/services/askBackend";
import type { Id, Playlist } from "#/services/records";
import { getStore } from "#/state/storeHandle";
import { showOwnNotice } from "#/texts/ownTexts";
import type { PlaylistAddress } from "./playlistCalls";
import {
  addClinicPlaylist,
  addPlaylist,
  removeClinicPlaylist,
  removePlaylist,
  selectClinicPlaylistsRaw,
  selectDevicePlaylistsRaw,
  updateClinicPlaylist,
  updatePlaylist,
} from "./playlistsSection";

/** A change of one playlist. As undefined stands for no playlist, it can also create or remove one. */
interface PlaylistChange extends PlaylistAddress {
  change: (playlist: Playlist | undefined) => Playlist | undefined;
}

const underWay = new Set<PlaylistChange>();
let settledCount = 0;
/** Called at a sign-out, so that pending changes aren't applied to the next user's playlists. */
export const forgetPlaylistChanges = (): void => underWay.clear();

/** Counts completed changes. If one was completed during a fetch, the response may lack it. */
export const countSettledChanges = (): number => settledCount;

function applyTo(playlists: Playlist[], { playlistId, change }: PlaylistChange): Playlist[] {
  const before = playlists.find(({ id }) => id === playlistId);
  const after = change(before);
  if (after === before) return playlists;
  if (!before) return [...playlists, after!];
  return playlists.flatMap((playlist) => (playlist === before ? (after ?? []) : playlist));
}

/** Applies pending changes to fetched playlists, which may not include them yet. */
export const withChangesUnderWay = (playlists: Playlist[], clinicId?: Id): Playlist[] =>
  [...underWay].filter((change) => change.clinicId === clinicId).reduce(applyTo, playlists);

/** Whether the stored playlists are this clinic's: the user may have gone on to another one. */
function areStored({ entities, account }: RootState, clinicId: Id): boolean {
  const owner = entities.playlists.clinicPlaylistsOwner ?? account.currentClinic?.id;
  return owner === clinicId;
}

/** Applies a change to the stored playlists of its owner. */
export function storePlaylistChange({ playlistId, clinicId, change }: PlaylistChange): void {
  const { dispatch, getState } = getStore();
  settledCount += 1;
  const isPersonal = clinicId === undefined;
  if (!isPersonal && !areStored(getState(), clinicId)) return;
  const stored = (isPersonal ? selectDevicePlaylistsRaw : selectClinicPlaylistsRaw)(getState());
  const before = stored.find(({ id }) => id === playlistId);
  const after = change(before);
  if (after === before) return;
  if (!after) dispatch(isPersonal ? removePlaylist(playlistId) : removeClinicPlaylist(playlistId));
  else if (before) dispatch(isPersonal ? updatePlaylist(after) : updateClinicPlaylist(after));
  else dispatch(isPersonal ? addPlaylist(after) : addClinicPlaylist(after));
}

/** Shows a change at once. Until the backend has answered, it is also applied to all fetched playlists. */
export async function sendPlaylistChange<T>(
  change: PlaylistChange,
  send: () => Promise<Answer<T>>,
): Promise<Answer<T>> {
  underWay.add(change);
  storePlaylistChange(change);
  const answer = await send();
  underWay.delete(change);
  settledCount += 1;
  return answer;
}

/** Removes a playlist that was deleted elsewhere, and shows a notice. */
export function forgetGonePlaylist(address: PlaylistAddress): void {
  storePlaylistChange({ ...address, change: () => undefined });
  showOwnNotice("playlistGone");
}
