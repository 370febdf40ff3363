import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { selectYourLibraryItems } from "#/organization/accountSection";
import { selectClinicPlaylists } from "../playlistsSection";
import type { Id } from "#/services/records";

interface LastUsedLibraryItem {
  section: "personal" | "clinic";
  id: Id;
}

/** The last used list that is still in the library. */
export const selectLastUsedLibraryItem = createSelector(
  [
    selectYourLibraryItems,
    selectClinicPlaylists,
    (state: RootState) => state.personalization.recentlyUsedPlaylists,
  ],
  (items, clinicPlaylists, recent): LastUsedLibraryItem | undefined => {
    for (const { type, id } of recent) {
      const item = items.find(({ contentGroupId, playlistId }) =>
        type === "contentGroup" ? contentGroupId === id : playlistId === id,
      );
      if (item) return { section: "personal", id: item.id };
      if (type === "external" && clinicPlaylists.some((playlist) => playlist.id === id))
        return { section: "clinic", id };
    }
    return undefined;
  },
);
