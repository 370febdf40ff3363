import type { RootState } from "#/core/store";
import { useAppSelector } from "#/state/storeAccess";
import { selectContentGroupsState } from "#/texts/contentGroupsSection";
import { MissingContent } from "./MissingContent";
import { selectAreClinicPlaylistsKnown } from "./playlistsSection";

function selectAreGroupsKnown(state: RootState): boolean {
  const { isDataLoading, normalizedContentGroups } = selectContentGroupsState(state);
  return !isDataLoading && Object.keys(normalizedContentGroups).length > 0;
}

function selectArePlaylistsKnown(state: RootState): boolean {
  const { playlists } = state.entities;
  return (
    !!playlists.arePersonalPlaylistsKnown &&
    !playlists.isFetchingPersonalPlaylists &&
    !playlists.isFetchingClinicPlaylists &&
    selectAreClinicPlaylistsKnown(state)
  );
}

/** In place of a list that isn't there. */
export function MissingList({ of }: { of: "contentGroups" | "playlists" }) {
  const areAllKnown = useAppSelector(
    of === "playlists" ? selectArePlaylistsKnown : selectAreGroupsKnown,
  );
  return <MissingContent areAllKnown={areAllKnown} />;
}
