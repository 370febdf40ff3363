import { useRoute } from "@react-navigation/native";
import {
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { MissingList } from "../MissingList";
import { selectPlaylistById } from "../playlistsSection";
import { useFetchedClinicPlaylists } from "../useFetchedClinicPlaylists";
import { EditablePlaylist } from "./EditablePlaylist";

interface Params {
  playlistId?: number | string;
  isClinicPlaylist?: boolean | string;
}

/** The playlist editor, for users who may change the playlist. */
export function EditablePlaylistHoc() {
  const { playlistId, isClinicPlaylist = false } = (useRoute().params ?? {}) as Params;
  const found = useAppSelector((state) =>
    selectPlaylistById(state, Number.parseInt(String(playlistId), 10)),
  );
  useFetchedClinicPlaylists(!found);
  const clinic = useAppSelector(selectCurrentClinic);
  const canEditClinicPlaylists = useAppSelector(selectCanEditCurrentClinicPlaylists);
  const mayBeEdited = !found?.isClinicPlaylist || (!!clinic && canEditClinicPlaylists);
  if (!found || found.isClinicPlaylist !== (String(isClinicPlaylist) === "true") || !mayBeEdited)
    return <MissingList of="playlists" />;
  return (
    <EditablePlaylist
      key={found.playlist.id}
      playlist={found.playlist}
      isClinicPlaylist={found.isClinicPlaylist}
      clinicId={clinic?.id}
    />
  );
}
