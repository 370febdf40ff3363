import type { ContentGroup } from "#/services/records";
import type { AppDispatch } from "#/state/RootState";
import { openPlaylistActionsBottomSheet } from "#/state/uiSection";
import { getContentGroupLabelIds } from "../contentGroupLabels";
import { runWhenKeyboardIsHidden } from "./runWhenKeyboardIsHidden";

/** Opens the sheet with the actions for a content group. */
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
