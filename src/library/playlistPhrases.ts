import type { RootState } from "#/state/RootState";
import {
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import type { Answer } from "#/services/askBackend";
import type { Playlist } from "#/services/records";
import { getStore } from "#/state/storeHandle";
import { useWatched, Watched } from "#/platform/Watched";
import type { AppTextKey } from "#/texts/AppTextKey";
import { showNotice } from "#/texts/eventTexts";
import {
  addPhrasesToPlaylist,
  isGone,
  type PlaylistAddress,
  removePhrasesFromPlaylist,
} from "./playlistCalls";
import { forgetGonePlaylist, sendPlaylistChange, storePlaylistChange } from "./playlistChanges";
import { type FoundPlaylist, selectPlaylistById } from "./playlistsSection";

/** The playlist of this id, if the user may change it. */
export function selectEditablePlaylist(
  state: RootState,
  playlistId: number | undefined,
): FoundPlaylist | undefined {
  const found = selectPlaylistById(state, playlistId);
  return found?.isClinicPlaylist && !selectCanEditCurrentClinicPlaylists(state) ? undefined : found;
}

export const selectIsInPlaylist = (
  state: RootState,
  playlistId: number | undefined,
  labelId: number,
): boolean => selectEditablePlaylist(state, playlistId)?.playlist.labels.includes(labelId) ?? false;

/** The phrases whose change the backend hasn't answered yet. */
const underWay = new Watched<ReadonlySet<string>>(new Set());
const markOf = (playlistId: number | undefined, labelId: number) => `${playlistId} ${labelId}`;

function mark(name: string, isUnderWay: boolean): void {
  const others = [...underWay.get()].filter((other) => other !== name);
  underWay.set(new Set(isUnderWay ? [...others, name] : others));
}

export const useIsPhraseChanging = (playlistId: number | undefined, labelId: number): boolean =>
  useWatched(underWay, (names) => names.has(markOf(playlistId, labelId)));

const without = (labels: readonly number[], removed: number) =>
  labels.filter((labelId) => labelId !== removed);

const withPhrase = (labels: readonly number[], labelId: number) =>
  labels.includes(labelId) ? [...labels] : [...labels, labelId];

/** Reverts the change of this phrase, without affecting later changes of the playlist. */
function takeBack(address: PlaylistAddress, labelId: number, before: readonly number[]): void {
  const place = before.indexOf(labelId);
  storePlaylistChange({
    ...address,
    change: (playlist) => {
      if (!playlist || playlist.labels.includes(labelId) === place >= 0) return playlist;
      const others = without(playlist.labels, labelId);
      const labels =
        place < 0 ? others : [...others.slice(0, place), labelId, ...others.slice(place)];
      return { ...playlist, labels };
    },
  });
}

/** Shows a notice about a playlist. It is optional, so it is left out if the user's language lacks the text. */
export const tellOfPlaylist = (key: AppTextKey, name: string): void =>
  showNotice(key, { playlist_name: name }, { useDefaultLanguageFallback: false });

interface PlaylistPhraseChange {
  isAdded: boolean;
  /** Whether the backend has accepted it. */
  isSaved: Promise<boolean>;
}

/**
 * Adds a phrase to a playlist or removes it. Shown at once, and undone if the backend refuses. Returns nothing while
 * the last change of this phrase is being sent, and without the right to edit the playlist.
 */
export function togglePhraseInPlaylist(
  playlistId: number,
  labelId: number,
): PlaylistPhraseChange | undefined {
  const state = getStore().getState();
  const found = selectEditablePlaylist(state, playlistId);
  const name = markOf(playlistId, labelId);
  if (!found || underWay.get().has(name)) return undefined;
  const { playlist, isClinicPlaylist } = found;
  const before = playlist.labels;
  const isAdded = !before.includes(labelId);

  tellOfPlaylist(
    isAdded ? "playlists_phraseAddedToPlaylist" : "playlists_phraseRemovedFromPlaylist",
    playlist.name,
  );
  mark(name, true);

  const address = {
    playlistId,
    clinicId: isClinicPlaylist ? selectCurrentClinic(state)?.id : undefined,
  };
  const change = (now: Playlist | undefined) =>
    now && now.labels.includes(labelId) !== isAdded
      ? { ...now, labels: isAdded ? withPhrase(now.labels, labelId) : without(now.labels, labelId) }
      : now;
  const send = (): Promise<Answer<unknown>> =>
    (isAdded ? addPhrasesToPlaylist : removePhrasesFromPlaylist)(address, [labelId]);
  const isSameUser = rememberUser();
  const save = async () => {
    const answer = await sendPlaylistChange({ ...address, change }, send);
    mark(name, false);
    if (answer.ok || !isSameUser()) return answer.ok;
    if (isGone(answer)) {
      forgetGonePlaylist(address);
      return false;
    }
    takeBack(address, labelId, before);
    showNotice("genericError_withTryAgain");
    return false;
  };
  return { isAdded, isSaved: save() };
}
