import type { PlaylistIcon } from "#/services/records";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { showNotice } from "#/texts/eventTexts";
import {
  fetchPlaylists,
  isGone,
  type PlaylistAddress,
  savePlaylistContent,
  whileUserWaits,
} from "../playlistCalls";
import { savePlaylistIcon } from "../playlistIcons";
import { updateClinicPlaylist, updatePlaylist } from "../playlistsSection";

export interface EditedPlaylist {
  name: string;
  /** In their new order, with those that don't exist in the user's language. */
  labels: number[];
  removedIds: number[];
  icon?: PlaylistIcon;
}

/** The edited phrases, with what colleagues have added and removed since the editor opened. */
function joinLabels({ labels, removedIds }: EditedPlaylist, now: readonly number[]): number[] {
  const known = new Set([...labels, ...removedIds]);
  return [
    ...labels.filter((labelId) => now.includes(labelId)),
    ...new Set(now.filter((labelId) => !known.has(labelId))),
  ];
}

/** Saves what was edited. "gone": the playlist has been removed meanwhile. */
export async function savePlaylist(
  address: PlaylistAddress,
  edited: EditedPlaylist,
): Promise<"saved" | "failed" | "gone"> {
  const { playlistId, clinicId } = address;
  // The backend takes the phrases as a whole, so those that colleagues have added must be among them.
  const playlists = await fetchPlaylists(clinicId, whileUserWaits);
  if (!playlists.ok) return "failed";
  const now = playlists.value.find(({ id }) => id === playlistId);
  if (!now) return "gone";
  const answer = await savePlaylistContent(address, {
    name: edited.name,
    labels: joinLabels(edited, now.labels),
  });
  if (isGone(answer)) return "gone";
  if (!answer.ok) return "failed";

  const saved = answer.value;
  getStore().dispatch(clinicId === undefined ? updatePlaylist(saved) : updateClinicPlaylist(saved));
  for (const labelId of edited.removedIds)
    amplitudeLogger.logPlaylistEvent(PlaylistEvents.PHRASE_REMOVED, String(saved.id), {
      phraseId: String(labelId),
    });
  if (edited.icon && (await savePlaylistIcon(address, edited.icon)) !== "saved")
    showNotice("genericError_withTryAgain");
  return "saved";
}
