import { isId, readList, readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { PlaylistIcon } from "#/services/records";
import { AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogTypes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import {
  fetchPlaylists,
  isGone,
  type PlaylistAddress,
  untilAnswered,
  whileUserWaits,
} from "./playlistCalls";
import {
  fetchClinicPlaylists,
  fetchPersonalPlaylists,
  selectPlaylistById,
  updateClinicPlaylist,
  updatePlaylist,
} from "./playlistsSection";

const readIcon = (icon: Partial<PlaylistIcon>) =>
  isId(icon.id) && typeof icon.url === "string"
    ? ({ displayName: "", ...icon } as PlaylistIcon)
    : undefined;

export const fetchPlaylistIcons = (): Promise<Answer<PlaylistIcon[]>> =>
  askBackend(ApiEndpoints.getIcons(), readList(readIcon));

/** Gives a playlist another picture, here and for everybody. "gone": somebody has removed the playlist. */
export async function savePlaylistIcon(
  { playlistId, clinicId }: PlaylistAddress,
  icon: PlaylistIcon,
): Promise<"saved" | "failed" | "gone"> {
  const address =
    clinicId === undefined
      ? ApiEndpoints.addIconToPlaylist(playlistId, icon.id)
      : ApiEndpoints.addIconToClinicPlaylist(clinicId, playlistId, icon.id);
  const answer = await untilAnswered(() =>
    askBackend(address, readNothing, { ...whileUserWaits, method: Methods.POST }),
  );
  if (isGone(answer)) {
    // Or only the picture is.
    const playlists = await fetchPlaylists(clinicId, whileUserWaits);
    if (playlists.ok && !playlists.value.some(({ id }) => id === playlistId)) return "gone";
  }
  if (!answer.ok) return "failed";
  void amplitudeLogger.log(AmplitudeLogTypes.ICON_PICKED, { selectedIconId: icon.id });

  const { getState, dispatch } = getStore();
  const playlist = selectPlaylistById(getState(), playlistId)?.playlist;
  if (playlist) {
    const changed = { ...playlist, imageUrl: icon.url };
    dispatch(clinicId === undefined ? updatePlaylist(changed) : updateClinicPlaylist(changed));
  }
  dispatch(clinicId === undefined ? fetchPersonalPlaylists() : fetchClinicPlaylists(clinicId));
  return "saved";
}
