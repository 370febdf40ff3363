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

/** What becomes of a playlist, undefined standing for none: so this makes and removes them too. */
interface PlaylistChange extends PlaylistAddress {
  change: (playlist: Playlist | undefined) => Playlist | undefined;
}

const underWay = new Set<PlaylistChange>();
let settledCount = 0;
/** The next user's playlists are none of theirs. */
export const forgetPlaylistChanges = (): void => underWay.clear();

/** An answer to a question asked before a change was settled may not know of it. */
export const countSettledChanges = (): number => settledCount;

function applyTo(playlists: Playlist[], { playlistId, change }: PlaylistChange): Playlist[] {
  const before = playlists.find(({ id }) => id === playlistId);
  const after = change(before);
  if (after === before) return playlists;
  if (!before) return [...playlists, after!];
  return playlists.flatMap((playlist) => (playlist === before ? (after ?? []) : playlist));
}

/** Playlists as the backend tells them, with what has been changed here and not been answered yet. */
export const withChangesUnderWay = (playlists: Playlist[], clinicId?: Id): Playlist[] =>
  [...underWay].filter((change) => change.clinicId === clinicId).reduce(applyTo, playlists);

/** A clinic's playlists may be changed after the user has gone on to another clinic, whose own stand there by now. */
function areStored({ entities, account }: RootState, clinicId: Id): boolean {
  const owner = entities.playlists.clinicPlaylistsOwner ?? account.currentClinic?.id;
  return owner === clinicId;
}

/** Stores what has become of a playlist, in its own list only. */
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

/** Shows a change at once and keeps it, whatever is read meanwhile, until the backend has answered. */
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

/** Somebody else has removed it. */
export function forgetGonePlaylist(address: PlaylistAddress): void {
  storePlaylistChange({ ...address, change: () => undefined });
  showOwnNotice("playlistGone");
}
