import { useCallback } from "react";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import {
  fetchYourLibraryItems,
  selectCurrentOrganization,
  selectYourLibraryItemsRaw,
  setYourLibraryItems,
} from "#/organization/accountSection";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  openPlaylistActionsBottomSheet,
  selectLibraryManagement,
  setLibraryManagement,
} from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { DashboardSectionHeader } from "../items/DashboardSectionHeader";
import { LibraryItems } from "../items/LibraryItems";
import type { LibraryListItem } from "../items/LibraryListItem";
import { LibrarySection } from "../items/LibrarySection";
import { LibrarySectionControl } from "../items/LibrarySectionControl";
import { saveLibraryOrder } from "../sorting/orderCalls";
import { useCustomOrder } from "../sorting/useCustomOrder";
import { useFinishWhenLeft } from "../sorting/useFinishWhenLeft";
import { selectIsLibraryKnown, selectLibraryListItems } from "./libraryListItems";
import { NewPersonalPlaylist } from "./NewPersonalPlaylist";
import { useOpenLibraryItem } from "./useOpenLibraryItem";
import { YourLibraryEmptyState } from "./YourLibraryEmptyState";

export interface LibraryPartProps {
  /** The width of a card. */
  buttonSize: number;
}

/** The user's own playlists and the starred content groups, in the user's order. */
export function YourLibrary({ buttonSize }: LibraryPartProps) {
  const dispatch = useAppDispatch();
  const open = useOpenLibraryItem();
  const isSorting = useAppSelector(selectLibraryManagement).sortingYourLibraryActive;
  const isKnown = useAppSelector(selectIsLibraryKnown);
  const isInTeam = useAppSelector(selectCurrentOrganization)?.type === "Team";
  const order = useCustomOrder({
    getStored: () => selectYourLibraryItemsRaw(getStore().getState()),
    store: (items) => {
      dispatch(setYourLibraryItems(items));
      // A pending response may still contain the old order.
      if (getStore().getState().ui.pendingYourLibraryRequests > 0)
        dispatch(fetchYourLibraryItems());
    },
    save: saveLibraryOrder,
  });
  const items = order.inOrder(useAppSelector(selectLibraryListItems));

  const finishSorting = async (context?: "saveText" | "playlistIcon") => {
    if (!(await order.saveOrder())) return;
    if (context) amplitudeLogger.logYourPlaylistCustomOrderSave(context);
    dispatch(setLibraryManagement({ sortingYourLibraryActive: false }));
  };
  useFinishWhenLeft(isSorting, finishSorting);

  const canSort = items.length > 1;
  const openActions = useCallback(
    ({ playlistId, contentGroupId, title, labelIds }: LibraryListItem) =>
      dispatch(
        openPlaylistActionsBottomSheet({
          playlistId: contentGroupId ? undefined : playlistId,
          contentGroupPlaylistId: contentGroupId,
          playlistToCopy: {
            name: title,
            labelsIds: [...labelIds],
            originalContentGroupId: contentGroupId,
          },
          accessedFromYourLibrarySection: true,
          accessCustomizeOrder: canSort,
        }),
      ),
    [dispatch, canSort],
  );

  return (
    <LibrarySection
      isSorting={isSorting}
      header={
        <DashboardSectionHeader
          text={useAppText("playlists_yourPlaylists")}
          rightComponent={
            items.length > 0 ? (
              <LibrarySectionControl
                section="library"
                isSorting={isSorting}
                isSaving={order.isSaving}
                onSave={() => void finishSorting("saveText")}
              />
            ) : undefined
          }
        />
      }
    >
      {items.length === 0 && !isKnown ? (
        // No buttons yet: they would move under the finger when the library comes.
        <ActivityIndicator size="large" />
      ) : items.length === 0 && !isInTeam ? (
        <YourLibraryEmptyState />
      ) : (
        <LibraryItems
          items={items}
          buttonSize={buttonSize}
          onOpen={open}
          onOpenActions={openActions}
          sorting={isSorting}
          saving={order.isSaving}
          onReorder={order.setMoved}
          onFinishSorting={() => void finishSorting("playlistIcon")}
        >
          <NewPersonalPlaylist buttonSize={buttonSize} />
        </LibraryItems>
      )}
    </LibrarySection>
  );
}
