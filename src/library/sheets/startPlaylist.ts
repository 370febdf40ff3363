import { selectCanEditCurrentClinicPlaylists } from "#/organization/accountSection";
import { keyboard } from "#/platform/keyboard";
import { getStore } from "#/state/storeHandle";
import { openAddNewPlaylistBottomSheet } from "#/state/uiSection";

/** Opens the sheet for a new playlist. To be called within the press, or Safari won't show the keyboard. */
export function startPlaylist(options?: Parameters<typeof openAddNewPlaylistBottomSheet>[0]): void {
  const { dispatch, getState } = getStore();
  const isPlaceAskedFirst =
    options?.chooseDestination === true && selectCanEditCurrentClinicPlaylists(getState());
  if (!isPlaceAskedFirst) keyboard.invite();
  dispatch(openAddNewPlaylistBottomSheet(options));
}
