import { showDialog } from "#/platform/dialog";
import { getStore } from "#/state/storeHandle";
import { textNow } from "#/texts/eventTexts";
import { ownTextNow } from "#/texts/ownTexts";
import type { FoundPlaylist } from "../playlistsSection";
import { leaveRemovedPlaylist } from "../sheets/removePlaylistAfterAsking";
import { setPlaylistDraft } from "./playlistDraftsSection";

/** Somebody else has removed what is being edited here: whoever worked on it is told before the editor closes. */
export function leaveGonePlaylist(
  found: FoundPlaylist,
  navigation: Parameters<typeof leaveRemovedPlaylist>[1],
): void {
  const leave = () => {
    getStore().dispatch(setPlaylistDraft({ playlistId: found.playlist.id }));
    leaveRemovedPlaylist(found, navigation);
  };
  showDialog({
    title: ownTextNow("playlistGone"),
    buttons: [{ text: textNow("ok"), onPress: leave }],
    cancelable: true,
    onDismiss: leave,
  });
}
