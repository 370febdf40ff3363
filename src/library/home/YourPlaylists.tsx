import { useCallback } from "react";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openPlaylistActionsBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { DashboardSectionHeader } from "../items/DashboardSectionHeader";
import { LibraryItems } from "../items/LibraryItems";
import type { LibraryListItem } from "../items/LibraryListItem";
import { LibrarySection } from "../items/LibrarySection";
import { LibrarySectionControl } from "../items/LibrarySectionControl";
import { selectFetchingPersonalPlaylists } from "../playlistsSection";
import { selectPersonalListItems } from "./libraryListItems";
import { NewPersonalPlaylist } from "./NewPersonalPlaylist";
import { useOpenLibraryItem } from "./useOpenLibraryItem";
import type { LibraryPartProps } from "./YourLibrary";

/** The user's own playlists alone, where nothing can be starred. */
export function YourPlaylists({ buttonSize }: LibraryPartProps) {
  const dispatch = useAppDispatch();
  const open = useOpenLibraryItem();
  const items = useAppSelector(selectPersonalListItems);
  const hasFetched = useAppSelector(selectFetchingPersonalPlaylists) === false;
  const openActions = useCallback(
    ({ playlistId, title, labelIds }: LibraryListItem) =>
      dispatch(
        openPlaylistActionsBottomSheet({
          playlistId,
          isClinicPlaylist: false,
          playlistToCopy: { name: title, labelsIds: [...labelIds] },
        }),
      ),
    [dispatch],
  );
  return (
    <LibrarySection
      header={
        <DashboardSectionHeader
          text={useAppText("playlists_yourPlaylists")}
          rightComponent={<LibrarySectionControl section="personal" />}
        />
      }
    >
      {items.length > 0 || hasFetched ? (
        <LibraryItems
          items={items}
          buttonSize={buttonSize}
          onOpen={open}
          onOpenActions={openActions}
        >
          <NewPersonalPlaylist buttonSize={buttonSize} />
        </LibraryItems>
      ) : (
        <ActivityIndicator size="large" />
      )}
    </LibrarySection>
  );
}
