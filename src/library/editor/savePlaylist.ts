import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import {
  fetchPlaylists,
  isGone,
  type PlaylistAddress,
  savePlaylistContent,
  whileUserWaits,
} from "../playlistCalls";
import { savePlaylistIcon } from "../playlistIcons";
import { updateClinicPlaylist, updatePlaylist } from "../playlistsSection";
import { getContentToSave } from "./playlistDraft";
import { type PlaylistDraft, setPlaylistDraft } from "./playlistDraftsSection";

/** Saves what was edited. What the backend didn't take stays a draft, unless the playlist is gone. */
export async function savePlaylist(
  address: PlaylistAddress,
  draft: PlaylistDraft,
): Promise<"saved" | "failed" | "gone"> {
  const { playlistId, clinicId } = address;
  const { dispatch } = getStore();
  // Another device may have changed the playlist meanwhile, and the backend takes its content as a whole.
  const playlists = await fetchPlaylists(clinicId, whileUserWaits);
  if (!playlists.ok) return "failed";
  const now = playlists.value.find(({ id }) => id === playlistId);
  if (!now) return "gone";
  const answer = await savePlaylistContent(address, getContentToSave(draft, now));
  if (isGone(answer)) return "gone";
  if (!answer.ok) return "failed";

  const saved = answer.value;
  dispatch(clinicId === undefined ? updatePlaylist(saved) : updateClinicPlaylist(saved));
  for (const labelId of draft.removedIds)
    amplitudeLogger.logPlaylistEvent(PlaylistEvents.PHRASE_REMOVED, String(saved.id), {
      phraseId: String(labelId),
    });
  if (draft.icon && !(await savePlaylistIcon(address, draft.icon))) {
    const base = { name: saved.name, labels: saved.labels };
    const rest = { ...draft, base, name: saved.name, removedIds: [] };
    dispatch(setPlaylistDraft({ playlistId, draft: rest }));
    return "failed";
  }
  dispatch(setPlaylistDraft({ playlistId }));
  return "saved";
}
