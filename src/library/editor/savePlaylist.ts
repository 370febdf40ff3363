import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import { sameData } from "#/texts/sameData";
import {
  fetchPlaylists,
  isGone,
  type PlaylistAddress,
  savePlaylistContent,
  whileUserWaits,
} from "../playlistCalls";
import { savePlaylistIcon } from "../playlistIcons";
import { updateClinicPlaylist, updatePlaylist } from "../playlistsSection";
import { dropsSettled } from "../sorting/dropsSettled";
import { getContentToSave } from "./playlistDraft";
import { type PlaylistDraft, selectPlaylistDraft, setPlaylistDraft } from "./playlistDraftsSection";

/** "changed": saved, but somebody who didn't wait has changed more since. */
type Outcome = "saved" | "changed" | "failed" | "gone";

/** A slow save must not arrive after a newer one. */
const saves = createPromiseQueue();

/** Saves what was edited. What the backend didn't take stays a draft, unless the playlist is gone. */
export function savePlaylist(
  address: PlaylistAddress,
  getDraft: () => PlaylistDraft,
): Promise<Outcome> {
  const isLeft = () => selectPlaylistDraft(getStore().getState(), address.playlistId) !== undefined;
  const wasLeft = isLeft();
  return saves.add(async () => {
    await dropsSettled();
    // The save before this one took everything along.
    return wasLeft && !isLeft() ? "saved" : saveDraft(address, getDraft());
  });
}

async function saveDraft(address: PlaylistAddress, draft: PlaylistDraft): Promise<Outcome> {
  const { playlistId, clinicId } = address;
  const { dispatch, getState } = getStore();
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
  const iconOutcome = draft.icon ? await savePlaylistIcon(address, draft.icon) : "saved";
  if (iconOutcome === "gone") return "gone";
  const isIconSaved = iconOutcome === "saved";
  // It can have been given up meanwhile, too.
  const newest = selectPlaylistDraft(getState(), playlistId);
  const isChanged = newest !== undefined && !sameData({ ...newest, base: draft.base }, draft);
  const rest = newest && {
    ...newest,
    base: { name: saved.name, labels: draft.labels },
    name: newest.name === draft.name ? saved.name : newest.name,
    removedIds: newest.removedIds.filter((labelId) => !draft.removedIds.includes(labelId)),
    icon: isIconSaved && newest.icon === draft.icon ? undefined : newest.icon,
  };
  dispatch(setPlaylistDraft({ playlistId, draft: isChanged || !isIconSaved ? rest : undefined }));
  if (!isIconSaved) return "failed";
  return isChanged ? "changed" : "saved";
}
