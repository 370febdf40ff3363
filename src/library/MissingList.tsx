import type { RootState } from "#/state/RootState";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectContentGroupsState } from "#/texts/contentGroupsSection";
import { getStoredContentGroups } from "#/texts/storeContent";
import { MissingContent } from "./MissingContent";
import { selectAreClinicPlaylistsKnown } from "./playlistsSection";

/** Whether the content groups have been loaded. There may be none, if the organization has chosen no packages. */
const selectAreGroupsKnown = (state: RootState): boolean =>
  !selectContentGroupsState(state).isDataLoading &&
  getStoredContentGroups(state, selectUserLocale(state) ?? "") !== undefined;

function selectArePlaylistsKnown(state: RootState): boolean {
  const { playlists } = state.entities;
  return (
    !!playlists.arePersonalPlaylistsKnown &&
    !playlists.isFetchingPersonalPlaylists &&
    !playlists.isFetchingClinicPlaylists &&
    selectAreClinicPlaylistsKnown(state)
  );
}

/** Shown in place of a list that is still loading or doesn't exist. */
export function MissingList({ of }: { of: "contentGroups" | "playlists" }) {
  const areAllKnown = useAppSelector(
    of === "playlists" ? selectArePlaylistsKnown : selectAreGroupsKnown,
  );
  return <MissingContent areAllKnown={areAllKnown} />;
}
