/*
 * Creates a playlist on the backend for the user or the current clinic and puts the result into
 * the store. Conditions that can be checked locally are checked before the request, and a personal
 * playlist also enters the user's library afterwards. Callers need to handle only undefined, since
 * the reasons for a failed creation are explained here.
 */
import {
  addYourLibraryItem,
  fetchYourLibraryItems,
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import { rememberUser } from "#/organization/rememberUser";
import { showDialog } from "#/platform/dialog";
import type { Playlist } from "#/services/records";
import { getStore } from "#/state/storeHandle";
import { textNow } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { createPlaylist, type NewPlaylist } from "../playlistCreation";
import { storePlaylistChange } from "../playlistChanges";
import { playlistLimitation, selectDevicePlaylists } from "../playlistsSection";
import { whileLoading } from "./whileLoading";

const CONFLICT = 409;

function explainLimit(): void {
  showDialog({
    title: textNow("playlists_limitReachedTitle"),
    message: textNow("playlists_limitReachedBody"),
    cancelable: true,
  });
}

/** Creates a playlist for the user or the clinic and stores it. Returns nothing after telling why it failed. */
export async function makePlaylist(
  content: Omit<NewPlaylist, "clinicId">,
  isForClinic: boolean,
): Promise<Playlist | undefined> {
  const { getState, dispatch } = getStore();
  // The right to edit is read again at this moment, so a clinic choice made earlier in a sheet
  // fails below if that right has gone.
  const clinicId = selectCanEditCurrentClinicPlaylists(getState())
    ? selectCurrentClinic(getState())?.id
    : undefined;
  if (isForClinic && clinicId === undefined) {
    void alertGeneral();
    return undefined;
  }
  // Only personal playlists are limited. The check uses the local count, so the backend can still
  // refuse, which is handled after the answer.
  if (!isForClinic && selectDevicePlaylists(getState()).length >= playlistLimitation) {
    explainLimit();
    return undefined;
  }

  const isSameUser = rememberUser();
  const answer = await whileLoading(() =>
    createPlaylist(isForClinic ? { ...content, clinicId } : content),
  );
  // After a change of account the result belongs to the earlier user, so it is neither stored nor
  // reported.
  if (!isSameUser()) return undefined;
  if (!answer.ok) {
    // The limit was reached on another device.
    if (!isForClinic && answer.status === CONFLICT) explainLimit();
    else void alertGeneral();
    return undefined;
  }
  const made = answer.value;
  const owner = isForClinic ? { clinicId } : {};
  storePlaylistChange({ playlistId: made.id, ...owner, change: () => made });
  // Clinic playlists do not enter the personal library. For a playlist with id 57 the temporary
  // item has id -57 and points to playlist 57.
  if (!isForClinic) {
    // Shown in the library at once, under a temporary id until the library has been fetched.
    dispatch(addYourLibraryItem({ id: -made.id, playlistId: made.id }));
    dispatch(fetchYourLibraryItems());
  }
  return made;
}
