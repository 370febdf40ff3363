import { useRef, useState } from "react";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import {
  addYourLibraryItem,
  fetchYourLibraryItems,
  removeYourLibraryItem,
  selectYourLibraryItems,
} from "#/organization/accountSection";
import { readNothing, readRecord } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend, type Failure } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { ContentGroup, Playlist, YourLibraryItem } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openCopyPlaylistBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import { useFeatureFlag } from "#/texts/useFeatureFlag";

/** What can be done with a list as a whole. */
export interface ListActions {
  /** The shown group stands in the user's library; told at once, and taken back where the backend refuses. */
  listIsStarred: boolean;
  starUpdateInFlight: boolean;
  updateStarredPlaylists: () => Promise<void>;
  openCopyBottomSheet: () => void;
  copyPlaylistLabel: string;
  starPlaylistLabel: string;
  unstarPlaylistLabel: string;
  showStarredIcon: boolean;
}

const readLibraryItem = readRecord<YourLibraryItem>((record) =>
  typeof record.id === "number" ? (record as YourLibraryItem) : undefined,
);

/** Takes the playlist or the content group that the list shows. */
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

  // Where only the answer got lost, the library tells.
  const askWhatCameOfIt = ({ why }: Failure) =>
    why === "unreachable" && dispatch(fetchYourLibraryItems());
  const star = async (contentGroupId: number) => {
    const answer = await askBackend(ApiEndpoints.yourLibrary(), readLibraryItem, {
      method: Methods.POST,
      data: { contentGroupId },
    });
    if (!answer.ok) return void askWhatCameOfIt(answer);
    if (!answer.value.contentGroupId) return;
    amplitudeLogger.logStarredPlaylistAddOrRemove(
      answer.value.contentGroupId,
      "playlistActionBar",
      "add",
    );
    dispatch(addYourLibraryItem(answer.value));
    showNotice("playlists_addedTo");
  };
  const unstar = async ({ id, contentGroupId }: YourLibraryItem) => {
    const answer = await askBackend(ApiEndpoints.removeYourLibraryItem(id), readNothing, {
      method: Methods.DELETE,
    });
    if (!answer.ok) return void askWhatCameOfIt(answer);
    if (contentGroupId)
      amplitudeLogger.logStarredPlaylistAddOrRemove(contentGroupId, "playlistActionBar", "remove");
    dispatch(removeYourLibraryItem(id));
    showNotice("playlists_removedFrom");
  };
  const updateStarredPlaylists = async () => {
    if (!contentGroup || isUnderWay.current) return;
    isUnderWay.current = true;
    setExpected(!isInLibrary);
    await (item ? unstar(item) : star(contentGroup.id));
    isUnderWay.current = false;
    // From here on the library itself tells, changed or not.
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
