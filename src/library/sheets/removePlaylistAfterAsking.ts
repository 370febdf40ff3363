/*
 * Takes a playlist out of the library once the user has agreed, and brings the store, the screen
 * and the notices in line with the outcome. Rights are checked first, then the question is put,
 * then the request runs under the loading cover. The store is changed only after an answer other
 * than "failed", so a failed request leaves the playlist where it was.
 */
import {
  fetchYourLibraryItems,
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import { watchPlace } from "#/routes/watchPlace";
import { openInTab } from "#/routes/openInTab";
import { Routes, Tabs } from "#/routes/routes";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { askFirst, showNotice } from "#/texts/eventTexts";
import { showOwnNotice } from "#/texts/ownTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { deletePlaylist } from "../playlistCalls";
import { type FoundPlaylist, removeClinicPlaylist, removePlaylist } from "../playlistsSection";
import { whileLoading } from "./whileLoading";

/** Drops a removed playlist from the store and returns to the library. */
export function leaveRemovedPlaylist(
  { playlist, isClinicPlaylist }: FoundPlaylist,
  navigation: Parameters<typeof openInTab>[0],
  isStillHere = true,
): void {
  const { dispatch } = getStore();
  if (isStillHere) openInTab(navigation, Tabs.TabHome, Routes.Dashboard);
  // Clinic and personal playlists are dropped by separate actions. Only a personal one also has
  // the library's items fetched again.
  dispatch(isClinicPlaylist ? removeClinicPlaylist(playlist.id) : removePlaylist(playlist.id));
  if (!isClinicPlaylist) dispatch(fetchYourLibraryItems());
}

/** Removes a playlist for good. */
export async function removePlaylistAfterAsking(
  found: FoundPlaylist,
  navigation: Parameters<typeof openInTab>[0],
): Promise<void> {
  const { playlist, isClinicPlaylist } = found;
  const { getState } = getStore();
  const clinicId =
    isClinicPlaylist && selectCanEditCurrentClinicPlaylists(getState())
      ? selectCurrentClinic(getState())?.id
      : undefined;
  // A clinic playlist goes on only with the right to edit and a current clinic. A personal one
  // passes with an undefined `clinicId`.
  if (isClinicPlaylist && clinicId === undefined) return;
  const isWanted = await askFirst({
    title: "playlists_removePlaylist",
    message: "playlists_removePlaylistWarningText",
    values: { playlist_name: playlist.name },
    confirm: "ok",
    isDestructive: true,
  });
  if (!isWanted) return;

  // Both are noted after the question and before the request, so that they cover the time in which
  // the request runs.
  const isStillHere = watchPlace(navigation);
  const isSameUser = rememberUser();
  const removal = await whileLoading(() => deletePlaylist({ playlistId: playlist.id, clinicId }));
  // After a change of user, the result must touch neither the new user's store nor their screen.
  if (!isSameUser()) return;
  if (removal === "failed") {
    void alertGeneral();
    return;
  }
  leaveRemovedPlaylist(found, navigation, isStillHere());
  // "gone" gets the same clean-up as a removal, but its own notice and no logged event.
  if (removal === "gone") {
    showOwnNotice("playlistGone");
    return;
  }
  amplitudeLogger.logPlaylistEvent(PlaylistEvents.PLAYLIST_REMOVED, playlist.id);
  showNotice("playlist_removeSuccessMessage");
}
