import { createSelector } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { selectYourLibraryItems } from "#/organization/accountSection";
import type { Id, Playlist } from "#/services/records";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { sameData } from "#/texts/sameData";
import type { LibraryListItem } from "../items/LibraryListItem";
import { selectClinicPlaylists, selectDevicePlaylists } from "../playlistsSection";
import { selectLastUsedLibraryItem } from "./lastUsedLibraryItem";

/** Returns the same object for an unchanged item, so that only changed rows are drawn again. */
function keepingUnchanged() {
  let last = new Map<Id, LibraryListItem>();
  return (items: LibraryListItem[]): LibraryListItem[] => {
    const kept = items.map((item) => {
      const before = last.get(item.id);
      return before && sameData(before, item) ? before : item;
    });
    last = new Map(kept.map((item) => [item.id, item]));
    return kept;
  };
}

const selectLastUsedId = (section: "personal" | "clinic") => (state: RootState) => {
  const lastUsed = selectLastUsedLibraryItem(state);
  return lastUsed?.section === section ? lastUsed.id : undefined;
};

const keepLibrary = keepingUnchanged();
/** The user's library in the user's order, without items that have no name. */
export const selectLibraryListItems = createSelector(
  [
    selectYourLibraryItems,
    selectNormalizedContentGroups,
    selectDevicePlaylists,
    selectLastUsedId("personal"),
  ],
  (items, contentGroups, playlists, lastUsedId) => {
    const playlistsById = new Map(playlists.map((playlist) => [playlist.id, playlist]));
    return keepLibrary(
      items.flatMap(({ id, contentGroupId, playlistId }): LibraryListItem[] => {
        const isLastUsed = id === lastUsedId;
        const group = contentGroupId ? contentGroups[contentGroupId] : undefined;
        if (group) {
          const { displayName: title, type, image } = group;
          const labelIds = getContentGroupLabelIds(group);
          return title
            ? [
                {
                  id,
                  title,
                  labelIds,
                  type,
                  image: image || "PLAYLIST",
                  starred: true,
                  isLastUsed,
                  contentGroupId,
                },
              ]
            : [];
        }
        const playlist = playlistId ? playlistsById.get(playlistId) : undefined;
        return playlist?.name ? [{ ...fromPlaylist(playlist, "PLAYLIST"), id, isLastUsed }] : [];
      }),
    );
  },
);

/** Whether the library has been fetched. Until then it only looks empty. */
export const selectIsLibraryKnown = ({ account, entities }: RootState): boolean =>
  account.isYourLibraryKnown === true && entities.playlists.arePersonalPlaylistsKnown === true;

function fromPlaylist(
  { id, name, labels, imageUrl }: Playlist,
  picture: "PLAYLIST" | "CLINIC_PLAYLIST",
): LibraryListItem {
  return { id, title: name, labelIds: labels, image: imageUrl || picture, playlistId: id };
}

const keepPersonal = keepingUnchanged();
/** The user's own playlists alone, the oldest first. */
export const selectPersonalListItems = createSelector([selectDevicePlaylists], (playlists) =>
  keepPersonal(playlists.map((playlist) => fromPlaylist(playlist, "PLAYLIST"))),
);

const keepClinic = keepingUnchanged();
export const selectClinicListItems = createSelector(
  [selectClinicPlaylists, selectLastUsedId("clinic")],
  (playlists, lastUsedId) =>
    keepClinic(
      playlists.map((playlist) => ({
        ...fromPlaylist(playlist, "CLINIC_PLAYLIST"),
        isLastUsed: playlist.id === lastUsedId,
      })),
    ),
);
