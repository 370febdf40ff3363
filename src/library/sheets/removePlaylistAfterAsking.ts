import {
  fetchYourLibraryItems,
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import { openInTab } from "#/routes/openInTab";
import { Routes, Tabs } from "#/routes/routes";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { askFirst, showNotice } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { deletePlaylist } from "../playlistCalls";
import { type FoundPlaylist, removeClinicPlaylist, removePlaylist } from "../playlistsSection";
import { whileLoading } from "./whileLoading";

/** Removes a playlist for good, and leads back to the library. */
export async function removePlaylistAfterAsking(
  { playlist, isClinicPlaylist }: FoundPlaylist,
  navigation: Parameters<typeof openInTab>[0],
): Promise<void> {
  const { getState, dispatch } = getStore();
  const clinicId =
    isClinicPlaylist && selectCanEditCurrentClinicPlaylists(getState())
      ? selectCurrentClinic(getState())?.id
      : undefined;
  if (isClinicPlaylist && clinicId === undefined) return;
  const isWanted = await askFirst({
    title: "playlists_removePlaylist",
    message: "playlists_removePlaylistWarningText",
    values: { playlist_name: playlist.name },
    confirm: "ok",
    isDestructive: true,
  });
  if (!isWanted) return;

  const isRemoved = await whileLoading(() => deletePlaylist({ playlistId: playlist.id, clinicId }));
  if (!isRemoved) {
    void alertGeneral();
    return;
  }
  amplitudeLogger.logPlaylistEvent(PlaylistEvents.PLAYLIST_REMOVED, playlist.id);
  openInTab(navigation, Tabs.TabHome, Routes.Dashboard);
  dispatch(isClinicPlaylist ? removeClinicPlaylist(playlist.id) : removePlaylist(playlist.id));
  if (!isClinicPlaylist) dispatch(fetchYourLibraryItems());
  showNotice("playlist_removeSuccessMessage");
}
