import { selectUserInfo } from "#/organization/accountSection";
import { readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { Id, Playlist } from "#/services/records";
import { getStore } from "#/state/storeHandle";
import { sameData } from "#/texts/sameData";
import { fetchPlaylists, readPlaylist, whileUserWaits } from "./playlistCalls";
import { selectClinicPlaylistsRaw, selectDevicePlaylistsRaw } from "./playlistsSection";

export interface NewPlaylist {
  name: string;
  labels: number[];
  originalContentGroupId?: number;
  /** The clinic that shares the playlist. Undefined for a personal one. */
  clinicId?: Id;
}

const clinicExtras = { imageName: "", isPrivate: true, areas: [] };

const send = ({ clinicId, ...content }: NewPlaylist): Promise<Answer<Playlist>> =>
  askBackend(
    clinicId === undefined ? ApiEndpoints.playlists() : ApiEndpoints.clinicPlaylist(clinicId),
    readRecord(readPlaylist),
    {
      ...whileUserWaits,
      method: Methods.POST,
      data: clinicId === undefined ? content : { ...content, ...clinicExtras },
    },
  );

/** A request whose outcome is still unknown. */
interface Unsettled {
  wanted: NewPlaylist;
  userId?: string;
  /** The playlists that were there before. */
  knownIds: ReadonlySet<number>;
}

/** Looks for a playlist that was created although its response was lost: an equal one that is new. */
async function findMade({ wanted, knownIds }: Unsettled): Promise<Answer<Playlist | undefined>> {
  const answer = await fetchPlaylists(wanted.clinicId, whileUserWaits);
  if (!answer.ok) return answer;
  const made = answer.value.find(
    ({ id, name, labels }) =>
      name === wanted.name && sameData(labels, wanted.labels) && !knownIds.has(id),
  );
  return { ok: true, value: made };
}

let unsettled: Unsettled | undefined;

/**
 * Creates a playlist. If the response is lost, it checks the backend's list, if necessary at the next attempt, so that
 * no playlist is created twice.
 */
export async function createPlaylist(wanted: NewPlaylist): Promise<Answer<Playlist>> {
  const state = getStore().getState();
  const userId = selectUserInfo(state)?.id;
  if (unsettled && unsettled.userId === userId && sameData(unsettled.wanted, wanted)) {
    const earlier = await findMade(unsettled);
    if (!earlier.ok) return earlier;
    unsettled = undefined;
    if (earlier.value) return { ok: true, value: earlier.value };
  }
  const known = [...selectDevicePlaylistsRaw(state), ...selectClinicPlaylistsRaw(state)];
  const request: Unsettled = { wanted, userId, knownIds: new Set(known.map(({ id }) => id)) };
  const answer = await send(wanted);
  if (answer.ok || answer.why === "refused") return answer;
  const made = await findMade(request);
  if (made.ok && made.value) return { ok: true, value: made.value };
  // A slow backend may still create it.
  unsettled = request;
  return answer;
}
