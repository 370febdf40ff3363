/*
 * Turns the copy label and handler of the list's actions into the one entry of the playlist
 * footer, so the copying itself stays with the owner of those actions.
 */
import Copy from "lucide-react-native/icons/copy";
import { PlaylistFooterActions } from "../listFooter/PlaylistFooterActions";
import type { ListActions } from "../listHeader/useListActions";

/** Under a content group's phrases: copies them into a playlist. */
export function ContentGroupFooterActions({ actions }: { actions: ListActions }) {
  return (
    <PlaylistFooterActions
      actions={[
        {
          key: "copy",
          label: actions.copyPlaylistLabel,
          icon: Copy,
          onPress: actions.openCopyBottomSheet,
        },
      ]}
    />
  );
}
