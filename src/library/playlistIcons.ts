import { readList } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { PlaylistIcon } from "#/services/records";
import { AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogTypes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import type { PlaylistAddress } from "./playlistCalls";
import {
  fetchClinicPlaylists,
  fetchPersonalPlaylists,
  selectPlaylistById,
  updateClinicPlaylist,
  updatePlaylist,
} from "./playlistsSection";

const readIcon = (icon: Partial<PlaylistIcon>) =>
  typeof icon.id === "number" && typeof icon.url === "string"
    ? ({ displayName: "", ...icon } as PlaylistIcon)
    : undefined;

export const fetchPlaylistIcons = (): Promise<Answer<PlaylistIcon[]>> =>
  askBackend(ApiEndpoints.getIcons(), readList(readIcon));

async function pick(address: string, iconId: number): Promise<Response> {
  const response = await callLmrApi(address, { method: Methods.POST });
  if (response.ok)
    void amplitudeLogger.log(AmplitudeLogTypes.ICON_PICKED, { selectedIconId: iconId });
  return response;
}

/** Gives a personal playlist another picture. The caller tests the answer and updates the store. */
export const updatePlaylistIcon = (playlistId: number, iconId: number): Promise<Response> =>
  pick(ApiEndpoints.addIconToPlaylist(playlistId, iconId), iconId);

export const updateClinicPlaylistIcon = (
  clinicId: number,
  playlistId: number,
  iconId: number,
): Promise<Response> =>
  pick(ApiEndpoints.addIconToClinicPlaylist(clinicId, playlistId, iconId), iconId);

/** Gives a playlist another picture, here and for everybody. Tells whether the backend took it. */
export async function savePlaylistIcon(
  { playlistId, clinicId }: PlaylistAddress,
  icon: PlaylistIcon,
): Promise<boolean> {
  const send = () =>
    clinicId === undefined
      ? updatePlaylistIcon(playlistId, icon.id)
      : updateClinicPlaylistIcon(clinicId, playlistId, icon.id);
  // Harmless to send again, which settles what came of a lost answer.
  const response = await send()
    .catch(send)
    .catch(() => undefined);
  if (!response?.ok) return false;

  const { getState, dispatch } = getStore();
  const playlist = selectPlaylistById(getState(), playlistId)?.playlist;
  if (playlist) {
    const changed = { ...playlist, imageUrl: icon.url };
    dispatch(clinicId === undefined ? updatePlaylist(changed) : updateClinicPlaylist(changed));
  }
  dispatch(clinicId === undefined ? fetchPersonalPlaylists() : fetchClinicPlaylists(clinicId));
  return true;
}
