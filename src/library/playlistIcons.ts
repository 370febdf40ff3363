import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import { AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogTypes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";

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
