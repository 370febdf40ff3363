import type { RootState } from "#/core/store";
import { selectCurrentClinic } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectContentGroupsState } from "#/texts/contentGroupsSection";
import { MissingContent } from "./MissingContent";

function selectAreGroupsKnown(state: RootState): boolean {
  const { isDataLoading, normalizedContentGroups } = selectContentGroupsState(state);
  return !isDataLoading && Object.keys(normalizedContentGroups).length > 0;
}

function selectArePlaylistsKnown(state: RootState): boolean {
  const { playlists } = state.entities;
  const clinicId = selectCurrentClinic(state)?.id;
  const isOfClinic = clinicId === undefined || playlists.clinicPlaylistsOwner === clinicId;
  return (
    !!playlists.arePersonalPlaylistsKnown &&
    !playlists.isFetchingPersonalPlaylists &&
    !playlists.isFetchingClinicPlaylists &&
    isOfClinic
  );
}

/** In place of a list that isn't there. */
export function MissingList({ of }: { of: "contentGroups" | "playlists" }) {
  const areAllKnown = useAppSelector(
    of === "playlists" ? selectArePlaylistsKnown : selectAreGroupsKnown,
  );
  return <MissingContent areAllKnown={areAllKnown} />;
}
