import { useRoute } from "@react-navigation/native";
import { useAppSelector } from "#/state/storeAccess";
import { MissingList } from "../MissingList";
import { selectPlaylistById } from "../playlistsSection";
import { useFetchedClinicPlaylists } from "../useFetchedClinicPlaylists";
import { PlaylistExternal } from "./PlaylistExternal";

/** The screen of a playlist, the user's own or one of the clinic's. */
export function PlaylistHoC() {
  const { playlistId } = (useRoute().params ?? {}) as { playlistId?: number | string };
  const id = Number.parseInt(String(playlistId), 10);
  const found = useAppSelector((state) => selectPlaylistById(state, id));
  // Colleagues may have changed the clinic's, or removed this one.
  useFetchedClinicPlaylists(found?.isClinicPlaylist !== false);
  return found ? (
    <PlaylistExternal activePlaylist={found.playlist} isClinicPlaylist={found.isClinicPlaylist} />
  ) : (
    <MissingList of="playlists" />
  );
}
