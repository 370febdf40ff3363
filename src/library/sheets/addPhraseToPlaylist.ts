/*
 * Adds one phrase to a playlist the user may edit, and keeps the backend, the store, the log and
 * the user's notices in step. The local copy is checked first, then the request is sent, and the
 * store changes only after a successful answer. The result is true both for a phrase just added
 * and for one that was already there.
 */
import { selectCurrentClinic } from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import type { CurrentRouteLogInfo } from "#/services/telemetry/currentRoute";
import { amplitudeLogger, PlaylistEvents } from "#/services/telemetry/amplitudeLogger";
import { getStore } from "#/state/storeHandle";
import type { AddToPlaylistLogParams } from "#/state/sheets";
import { showNotice } from "#/texts/eventTexts";
import { addPhrasesToPlaylist, isGone } from "../playlistCalls";
import { forgetGonePlaylist, storePlaylistChange } from "../playlistChanges";
import { selectEditablePlaylist, tellOfPlaylist } from "../playlistPhrases";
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
  const { getState } = getStore();
  const found = selectEditablePlaylist(getState(), playlistId);
  if (!found) return false;
  const { playlist, isClinicPlaylist } = found;
  // A duplicate sends no request and logs no event, but still counts as success because the phrase
  // is in the list.
  if (playlist.labels.includes(phraseId)) {
    tellOfPlaylist("portal_playlistSingleDuplicatePhraseMessage", playlist.name);
    return true;
  }
  const clinicId = isClinicPlaylist ? selectCurrentClinic(getState())?.id : undefined;
  const address = { playlistId, clinicId };
  // Must be taken before the request. If the account changes while waiting, the answer is dropped
  // without touching the new user's store or showing a notice.
  const isSameUser = rememberUser();
  const answer = await whileLoading(() => addPhrasesToPlaylist(address, [phraseId]));
  if (!isSameUser()) return false;
  // Checked before the general failure, because trying again cannot help here: the local copy is
  // dropped instead of asking for another attempt.
  if (isGone(answer)) {
    forgetGonePlaylist(address);
    return false;
  }
  if (!answer.ok) {
    showNotice("genericError_withTryAgain");
    return false;
  }

  amplitudeLogger.logPlaylistEvent(PlaylistEvents.PHRASE_ADDED, String(playlistId), {
    phraseId: String(phraseId),
    contentGroupId: logParams?.contentGroupId?.toString(),
    locationInfo: { tabName: place.currentTab, activeScene: place.currentRoute.name },
    searchInfo: {
      searchQuery: logParams?.searchQuery,
      searchListIndex: logParams?.searchIndex?.toString(),
    },
  });
  // The answer may succeed without a playlist in it. Then the phrase is appended to the labels
  // stored by now: [3, 7] and 9 give [3, 7, 9], and the set prevents a second 9.
  const told = answer.value;
  storePlaylistChange({
    ...address,
    change: (before) =>
      before && {
        ...before,
        ...(told ?? { labels: [...new Set([...before.labels, phraseId])] }),
        imageUrl: told?.imageUrl ?? before.imageUrl,
      },
  });
  tellOfPlaylist("playlists_phraseAddedToPlaylist", told?.name ?? playlist.name);
  return true;
}
