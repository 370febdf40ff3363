import type { ContentGroup } from "#/services/records";
import type { AppDispatch } from "#/state/RootState";
import { openPlaylistActionsBottomSheet } from "#/state/uiSection";
import { getContentGroupLabelIds } from "../contentGroupLabels";
import { runWhenKeyboardIsHidden } from "./runWhenKeyboardIsHidden";

/** Offers what can be done with a group's phrases as a list. */
export function openContentGroupActions(dispatch: AppDispatch, group: ContentGroup): void {
  const { id, displayName } = group;
  const playlistToCopy = {
    name: displayName,
    labelsIds: getContentGroupLabelIds(group),
    originalContentGroupId: id,
  };
  runWhenKeyboardIsHidden(() => {
    dispatch(openPlaylistActionsBottomSheet({ contentGroupPlaylistId: id, playlistToCopy }));
  });
}
