import { ApiEndpoints } from "#/services/apiEndpoints";
import {
  type AnswerReader,
  readList,
  readNothing,
  readRecord,
  type ReadRecord,
} from "#/services/answerReaders";
import { type Answer, askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { Id, Playlist } from "#/services/records";

/** A clinic's playlist is addressed through its clinic, a personal one by itself. */
export interface PlaylistAddress {
  playlistId: number;
  clinicId?: Id;
}

export const readPlaylist: ReadRecord<Playlist> = (record) =>
  typeof record.id === "number" && typeof record.name === "string"
    ? ({ ...record, labels: record.labels ?? [] } as Playlist)
    : undefined;
const readOne = readRecord(readPlaylist);

/** For requests that cover the screen: a dead connection must not block the user for minutes. */
export const whileUserWaits = { longestWaitMs: 15_000 };

/** The caller's own playlists, or those of a clinic. */
export const fetchPlaylists = (
  clinicId?: Id,
  options?: typeof whileUserWaits,
): Promise<Answer<Playlist[]>> =>
  askBackend(
    clinicId === undefined ? ApiEndpoints.playlists() : ApiEndpoints.clinicPlaylists(clinicId),
    readList(readPlaylist),
    options,
  );

const phrasesAddress = ({ playlistId, clinicId }: PlaylistAddress) =>
  clinicId === undefined
    ? ApiEndpoints.addPlaylistLabels(playlistId)
    : ApiEndpoints.clinicPlaylistLabels(clinicId, playlistId);

/** Repeats a request if its response was lost. Only for changes that can safely be made twice. */
export async function untilAnswered<T>(send: () => Promise<Answer<T>>): Promise<Answer<T>> {
  const answer = await send();
  return !answer.ok && answer.why === "unreachable" ? send() : answer;
}

/** Replaces name and phrases as a whole, in their order. */
export const savePlaylistContent = (
  { playlistId, clinicId }: PlaylistAddress,
  content: Pick<Playlist, "name" | "labels">,
): Promise<Answer<Playlist>> =>
  untilAnswered(() =>
    askBackend(
      clinicId === undefined
        ? ApiEndpoints.playlists(playlistId)
        : ApiEndpoints.clinicPlaylistContent(clinicId, playlistId),
      readOne,
      { ...whileUserWaits, method: Methods.PUT, data: content },
    ),
  );

const NOT_FOUND = 404;

/** Whether the playlist or icon no longer exists. */
export const isGone = (answer: Answer<unknown>): boolean =>
  !answer.ok && answer.why === "refused" && answer.status === NOT_FOUND;

/** "gone": it had already been removed elsewhere. */
type Removal = "removed" | "gone" | "failed";

export async function removeForGood(address: string): Promise<Removal> {
  const send = () =>
    askBackend(address, readNothing, { ...whileUserWaits, method: Methods.DELETE });
  const first = await send();
  const isLost = !first.ok && first.why === "unreachable";
  const answer = isLost ? await send() : first;
  // The first request has removed it, but its response was lost.
  if (answer.ok || (isLost && isGone(answer))) return "removed";
  return isGone(answer) ? "gone" : "failed";
}

export const deletePlaylist = ({ playlistId, clinicId }: PlaylistAddress): Promise<Removal> =>
  removeForGood(
    clinicId === undefined
      ? ApiEndpoints.playlists(playlistId)
      : ApiEndpoints.clinicPlaylist(clinicId, playlistId),
  );

/** The change has been made, even if the answer can't be read. */
const readOneIfTold: AnswerReader<Playlist | undefined> = async (response) => {
  try {
    return await readOne(response);
  } catch {
    return undefined;
  }
};

/** Gives the changed playlist if the response contains it. */
export const addPhrasesToPlaylist = (
  address: PlaylistAddress,
  labelIds: number[],
): Promise<Answer<Playlist | undefined>> =>
  untilAnswered(() =>
    askBackend(phrasesAddress(address), readOneIfTold, {
      ...whileUserWaits,
      method: Methods.POST,
      data: { labelIds },
    }),
  );

export const removePhrasesFromPlaylist = (
  address: PlaylistAddress,
  labelIds: number[],
): Promise<Answer<void>> =>
  untilAnswered(() =>
    askBackend(phrasesAddress(address), readNothing, {
      ...whileUserWaits,
      method: Methods.DELETE,
      data: { labelIds },
    }),
  );
