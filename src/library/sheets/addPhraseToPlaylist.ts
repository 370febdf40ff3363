import { selectCurrentClinic } from "#/organization/accountSection";
import type { CurrentRouteLogInfo } from "#/services/telemetry/currentRoute";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import type { AddToPlaylistLogParams } from "#/state/sheets";
import { showNotice } from "#/texts/eventTexts";
import { addPhrasesToPlaylist } from "../playlistCalls";
import { selectEditablePlaylist, tellOfPlaylist } from "../playlistPhrases";
import { selectPlaylistById, updateClinicPlaylist, updatePlaylist } from "../playlistsSection";
import { whileLoading } from "./whileLoading";

interface Origin {
  logParams?: AddToPlaylistLogParams;
  place: CurrentRouteLogInfo;
}

/** Puts a phrase at a playlist's end. Tells whether it stands there now. */
export async function addPhraseToPlaylist(
  playlistId: number,
  phraseId: number,
  { logParams, place }: Origin,
): Promise<boolean> {
  const { getState, dispatch } = getStore();
  const found = selectEditablePlaylist(getState(), playlistId);
  if (!found) return false;
  const { playlist, isClinicPlaylist } = found;
  if (playlist.labels.includes(phraseId)) {
    tellOfPlaylist("portal_playlistSingleDuplicatePhraseMessage", playlist.name);
    return true;
  }
  const clinicId = isClinicPlaylist ? selectCurrentClinic(getState())?.id : undefined;
  const answer = await whileLoading(() =>
    addPhrasesToPlaylist({ playlistId, clinicId }, [phraseId]),
  );
  if (!answer.ok) {
    showNotice("genericError_withTryAgain");
    return false;
  }

  amplitudeLogger.logPlaylistEvent(
    PlaylistEvents.PHRASE_ADDED,
    String(playlistId),
    String(phraseId),
    logParams?.contentGroupId?.toString(),
    { tabName: place.currentTab, activeScene: place.currentRoute.name },
    { searchQuery: logParams?.searchQuery, searchListIndex: logParams?.searchIndex?.toString() },
  );
  const before = selectPlaylistById(getState(), playlistId)?.playlist ?? playlist;
  const now = {
    ...before,
    ...(answer.value ?? { labels: [...before.labels, phraseId] }),
    imageUrl: answer.value?.imageUrl ?? before.imageUrl,
  };
  dispatch(isClinicPlaylist ? updateClinicPlaylist(now) : updatePlaylist(now));
  tellOfPlaylist("playlists_phraseAddedToPlaylist", now.name);
  return true;
}
