import { isId, readList, readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { Id, PlaylistIcon } from "#/services/records";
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

async function updateIcon(address: string, iconId: Id): Promise<Answer<void>> {
  const answer = await untilAnswered(() =>
    askBackend(address, readNothing, { ...whileUserWaits, method: Methods.POST }),
  );
  if (answer.ok)
    void amplitudeLogger.log(AmplitudeLogTypes.ICON_PICKED, { selectedIconId: iconId });
  return answer;
}

const updatePlaylistIcon = (playlistId: number, iconId: Id) =>
  updateIcon(ApiEndpoints.addIconToPlaylist(playlistId, iconId), iconId);

const updateClinicPlaylistIcon = (clinicId: Id, playlistId: number, iconId: Id) =>
  updateIcon(ApiEndpoints.addIconToClinicPlaylist(clinicId, playlistId, iconId), iconId);

/** Changes a playlist's icon on the backend and in the store. "gone": the playlist has been removed elsewhere. */
export async function savePlaylistIcon(
  { playlistId, clinicId }: PlaylistAddress,
  icon: PlaylistIcon,
): Promise<"saved" | "failed" | "gone"> {
  const answer = await (clinicId === undefined
    ? updatePlaylistIcon(playlistId, icon.id)
    : updateClinicPlaylistIcon(clinicId, playlistId, icon.id));
  if (isGone(answer)) {
    // The 404 may also mean that only the icon is gone.
    const playlists = await fetchPlaylists(clinicId, whileUserWaits);
    if (playlists.ok && !playlists.value.some(({ id }) => id === playlistId)) return "gone";
  }
  if (!answer.ok) return "failed";

  const { getState, dispatch } = getStore();
  const playlist = selectPlaylistById(getState(), playlistId)?.playlist;
  if (playlist) {
    const changed = { ...playlist, imageUrl: icon.url };
    dispatch(clinicId === undefined ? updatePlaylist(changed) : updateClinicPlaylist(changed));
  }
  dispatch(clinicId === undefined ? fetchPersonalPlaylists() : fetchClinicPlaylists(clinicId));
  return "saved";
}
