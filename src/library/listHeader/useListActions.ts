import { useRef, useState } from "react";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { selectYourLibraryItems } from "#/organization/accountSection";
import type { ContentGroup, Playlist } from "#/services/records";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openCopyPlaylistBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { starContentGroup, unstar } from "../starring";

/** The actions for a whole list. */
export interface ListActions {
  /** Whether the content group is in the user's library. Changes at a press, and back if the request fails. */
  listIsStarred: boolean;
  starUpdateInFlight: boolean;
  updateStarredPlaylists: () => Promise<void>;
  openCopyBottomSheet: () => void;
  copyPlaylistLabel: string;
  starPlaylistLabel: string;
  unstarPlaylistLabel: string;
  showStarredIcon: boolean;
}

/** Expects either a playlist or a content group. */
export function useListActions(playlist?: Playlist, contentGroup?: ContentGroup): ListActions {
  const dispatch = useAppDispatch();
  const item = useAppSelector((state) =>
    contentGroup
      ? selectYourLibraryItems(state).find(
          ({ contentGroupId }) => contentGroupId === contentGroup.id,
        )
      : undefined,
  );
  const isInLibrary = item !== undefined;
  const [expected, setExpected] = useState<boolean>();
  const isUnderWay = useRef(false);
  const isSwitchOn = useFeatureFlag({ appTextKey: "featureFlag_starredPlaylists" });
  const texts = {
    copyPlaylistLabel: useAppText("playlists_copyPlaylist"),
    starPlaylistLabel: useAppText("playlists_addTo"),
    unstarPlaylistLabel: useAppText("playlists_removeFrom"),
  };

  const updateStarredPlaylists = async () => {
    if (!contentGroup || isUnderWay.current) return;
    isUnderWay.current = true;
    setExpected(!isInLibrary);
    await (item
      ? unstar(item, "playlistActionBar")
      : starContentGroup(contentGroup.id, "playlistActionBar"));
    isUnderWay.current = false;
    // From here on the stored library decides.
    setExpected(undefined);
  };

  const openCopyBottomSheet = () => {
    if (playlist)
      dispatch(
        openCopyPlaylistBottomSheet({
          name: playlist.name,
          labelsIds: playlist.labels,
          originalContentGroupId: playlist.originalContentGroupId,
        }),
      );
    else if (contentGroup)
      dispatch(
        openCopyPlaylistBottomSheet({
          name: contentGroup.displayName,
          labelsIds: getContentGroupLabelIds(contentGroup),
          originalContentGroupId: contentGroup.id,
        }),
      );
  };

  return {
    ...texts,
    listIsStarred: expected ?? isInLibrary,
    starUpdateInFlight: expected !== undefined,
    updateStarredPlaylists,
    openCopyBottomSheet,
    showStarredIcon: contentGroup !== undefined && isSwitchOn,
  };
}
