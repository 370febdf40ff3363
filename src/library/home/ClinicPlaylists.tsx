import { useCallback, useEffect } from "react";
import {
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import type { Clinic } from "#/services/records";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import {
  openPlaylistActionsBottomSheet,
  selectLibraryManagement,
  setLibraryManagement,
} from "#/state/uiSection";
import { fillPlaceholders, useAppText } from "#/texts/appText";
import { DashboardSectionHeader } from "../items/DashboardSectionHeader";
import { LibraryItems } from "../items/LibraryItems";
import type { LibraryListItem } from "../items/LibraryListItem";
import { LibrarySection } from "../items/LibrarySection";
import { LibrarySectionControl } from "../items/LibrarySectionControl";
import { selectClinicPlaylists, setClinicPlaylists } from "../playlistsSection";
import { saveClinicOrder } from "../sorting/orderCalls";
import { useCustomOrder } from "../sorting/useCustomOrder";
import { useFinishWhenLeft } from "../sorting/useFinishWhenLeft";
import { LibraryCreatePlaylistButton } from "./LibraryCreatePlaylistButton";
import { selectClinicListItems } from "./libraryListItems";
import { useOpenLibraryItem } from "./useOpenLibraryItem";
import type { LibraryPartProps } from "./YourLibrary";
import { startPlaylist } from "../sheets/startPlaylist";

/** The playlists that a clinic shares. Its administrators can add to them and sort them. */
export function ClinicPlaylists(props: LibraryPartProps) {
  const clinic = useAppSelector(selectCurrentClinic);
  const canEdit = useAppSelector(selectCanEditCurrentClinicPlaylists);
  const hasPlaylists = useAppSelector((state) => selectClinicPlaylists(state).length > 0);
  if (!clinic || (!hasPlaylists && !canEdit)) return null;
  // The key drops an unsaved order when the clinic changes.
  return <PlaylistsOfClinic key={clinic.id} {...props} clinic={clinic} canEdit={canEdit} />;
}

interface PlaylistsOfClinicProps extends LibraryPartProps {
  clinic: Clinic;
  canEdit: boolean;
}

function PlaylistsOfClinic({ buttonSize, clinic, canEdit }: PlaylistsOfClinicProps) {
  const dispatch = useAppDispatch();
  const open = useOpenLibraryItem();
  const isSortingAsked = useAppSelector(selectLibraryManagement).sortingClinicPlaylistsActive;
  const order = useCustomOrder({
    getStored: () => selectClinicPlaylists(getStore().getState()),
    store: (playlists) => {
      const isSameClinic = selectCurrentClinic(getStore().getState())?.id === clinic.id;
      if (isSameClinic) dispatch(setClinicPlaylists(playlists));
    },
    save: (ids) => saveClinicOrder(clinic.id, ids),
  });
  const sharedList = useAppText("sharedList");
  const sharedBy = useAppText("playlists_clinicPlaylistsDescription");
  const items = order.inOrder(useAppSelector(selectClinicListItems));
  const canSort = canEdit && items.length > 1;
  const isSorting = isSortingAsked && canSort;

  const finishSorting = async () => {
    if (await order.saveOrder())
      dispatch(setLibraryManagement({ sortingClinicPlaylistsActive: false }));
  };
  useFinishWhenLeft(isSorting, finishSorting);
  useEffect(() => {
    if (isSortingAsked && !canSort)
      dispatch(setLibraryManagement({ sortingClinicPlaylistsActive: false }));
  }, [dispatch, isSortingAsked, canSort]);

  const canCustomizeOrder = items.length > 1;
  const openActions = useCallback(
    ({ playlistId, title, labelIds }: LibraryListItem) =>
      dispatch(
        openPlaylistActionsBottomSheet({
          playlistId,
          isClinicPlaylist: true,
          playlistToCopy: { name: title, labelsIds: [...labelIds] },
          accessCustomizeOrder: canCustomizeOrder,
        }),
      ),
    [dispatch, canCustomizeOrder],
  );

  return (
    <LibrarySection
      isSorting={isSorting}
      header={
        <DashboardSectionHeader
          text={useAppText("sharedLists")}
          description={
            clinic.username && fillPlaceholders(sharedBy, { clinic_name: clinic.username })
          }
          rightComponent={
            items.length > 0 ? (
              <LibrarySectionControl
                section="clinic"
                compact
                isSorting={isSorting}
                isSaving={order.isSaving}
                onSave={() => void finishSorting()}
              />
            ) : undefined
          }
        />
      }
    >
      <LibraryItems
        items={items}
        typeLabel={sharedList}
        buttonSize={buttonSize}
        onOpen={open}
        onOpenActions={openActions}
        sorting={isSorting}
        saving={order.isSaving}
        onReorder={order.setMoved}
        onFinishSorting={() => void finishSorting()}
      >
        {canEdit ? (
          <LibraryCreatePlaylistButton
            buttonSize={buttonSize}
            onPress={() => startPlaylist({ isClinicPlaylist: true })}
          />
        ) : null}
      </LibraryItems>
    </LibrarySection>
  );
}
