/*
 * Works out which entries the playlist sheet offers and collects the data that they act on. The
 * sheet's state in the store names either a playlist or a content group, and the hook looks up
 * both, so the fields for the other kind stay undefined. Rights, feature flags and the place from
 * which the sheet was opened become booleans, and a table pairs each entry with its condition.
 * Nothing is changed here: the caller receives the entries and carries them out.
 */
import {
  selectCanEditCurrentClinicPlaylists,
  selectYourLibraryItems,
} from "#/organization/accountSection";
import type { ContentGroup, YourLibraryItem } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import type { PlaylistToCopy } from "#/state/sheets";
import { selectLibraryManagement, selectPlaylistActionsBottomSheet } from "#/state/uiSection";
import type { AppTextKey } from "#/texts/AppTextKey";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import { type FoundPlaylist, selectPlaylistById } from "../playlistsSection";

/**
 * The values only identify an action. The order on the sheet comes from the table in
 * `usePlaylistActions`, not from here.
 */
export enum PlaylistActionOption {
  EDIT_PLAYLIST,
  ADD_PHRASES_TO_PLAYLIST,
  REMOVE_PLAYLIST,
  COPY_PLAYLIST,
  COPY_PHRASES_TO_CLIPBOARD,
  STAR_PLAYLIST,
  ENABLE_SORT_ITEMS,
  SELECT_TARGET_LANGUAGE,
}

export interface OfferedAction {
  key: string;
  option: PlaylistActionOption;
  label: AppTextKey;
}

interface PlaylistActions {
  actions: OfferedAction[];
  /** The playlist that the sheet is about, unless it is about a content group. */
  found?: FoundPlaylist;
  contentGroup?: ContentGroup;
  contentGroupId?: number;
  /** The content group's place in the user's library. */
  libraryItem?: YourLibraryItem;
  playlistToCopy?: PlaylistToCopy;
  /**
   * Tells the caller which order "customizeOrder" is about, as that one entry serves both the
   * library and the clinic's playlists.
   */
  canSortClinicPlaylists: boolean;
  isSortingLibrary: boolean;
}

/** Determines the sheet's actions from its list, from where it was opened and from the user's rights. */
export function usePlaylistActions(): PlaylistActions {
  const sheet = useAppSelector(selectPlaylistActionsBottomSheet);
  const { playlistId, playlistToCopy, accessCustomizeOrder = false } = sheet;
  const contentGroupId = sheet.contentGroupPlaylistId;
  const found = useAppSelector((state) => selectPlaylistById(state, playlistId));
  const contentGroup = useAppSelector((state) =>
    contentGroupId === undefined
      ? undefined
      : selectNormalizedContentGroups(state)[Number(contentGroupId)],
  );
  // Is undefined if the group isn't in the user's library, and this decides below between adding
  // and removing it.
  const libraryItem = useAppSelector((state) =>
    contentGroupId === undefined
      ? undefined
      : selectYourLibraryItems(state).find((item) => item.contentGroupId === contentGroupId),
  );
  const canEditClinicPlaylists = useAppSelector(selectCanEditCurrentClinicPlaylists);
  const isSortingLibrary = useAppSelector(selectLibraryManagement).sortingYourLibraryActive;
  const canStar = useFeatureFlag({ appTextKey: "featureFlag_starredPlaylists" });
  const canUseClipboard = useFeatureFlag({ appTextKey: "playlists_copyToClipboard" });

  const isClinicPlaylist = sheet.isClinicPlaylist ?? false;
  // Goes by the id alone. Personal playlists need no further right, clinic ones need the right to
  // edit.
  const canChange = playlistId !== undefined && (!isClinicPlaylist || canEditClinicPlaylists);
  // Sorting the library depends on the flag for starred playlists, whereas sorting clinic
  // playlists depends on the right to edit. Both need `accessCustomizeOrder`, which counts as
  // false if the sheet doesn't set it.
  const canSortLibrary = !!sheet.accessedFromYourLibrarySection && canStar && accessCustomizeOrder;
  const canSortClinicPlaylists = isClinicPlaylist && canEditClinicPlaylists && accessCustomizeOrder;

  const { EDIT_PLAYLIST, ADD_PHRASES_TO_PLAYLIST, REMOVE_PLAYLIST } = PlaylistActionOption;
  const { COPY_PLAYLIST, COPY_PHRASES_TO_CLIPBOARD, STAR_PLAYLIST } = PlaylistActionOption;
  const { ENABLE_SORT_ITEMS, SELECT_TARGET_LANGUAGE } = PlaylistActionOption;
  // Each row holds the condition, the key, the action and the label, and the rows' order is the
  // order on the sheet. For a personal playlist that is found, with the clipboard flag on and
  // nothing else set, rows 1, 2, 7 and 8 remain: add phrases, edit, copy to clipboard, remove.
  const table: [boolean, string, PlaylistActionOption, AppTextKey][] = [
    [canChange, "addPhrasesToPlaylist", ADD_PHRASES_TO_PLAYLIST, "playlists_addPhrases"],
    [canChange, "editPlaylistPopupButton", EDIT_PLAYLIST, "playlists_editPlaylist"],
    [!!playlistToCopy, "copyPlaylistPopupButton", COPY_PLAYLIST, "playlists_copyPlaylist"],
    [
      contentGroupId !== undefined && canStar,
      libraryItem ? "unstarPlaylistButton" : "starPlaylistButton",
      STAR_PLAYLIST,
      libraryItem ? "playlists_removeFrom" : "playlists_addTo",
    ],
    [
      !!sheet.accessedFromWithinPlaylist,
      "selectTargetLanguageButton",
      SELECT_TARGET_LANGUAGE,
      "header_languageSelector",
    ],
    [
      canSortLibrary || canSortClinicPlaylists,
      "enableSortItemsButton",
      ENABLE_SORT_ITEMS,
      "customizeOrder",
    ],
    [
      canUseClipboard && !!found,
      "copyToClipboardButton",
      COPY_PHRASES_TO_CLIPBOARD,
      "playlists_copyToClipboard",
    ],
    [canChange, "removePlaylistPopupButton", REMOVE_PLAYLIST, "playlists_removePlaylist"],
  ];
  return {
    actions: table.flatMap(([isOffered, key, option, label]) =>
      isOffered ? [{ key, option, label }] : [],
    ),
    found,
    contentGroup,
    contentGroupId,
    libraryItem,
    playlistToCopy,
    canSortClinicPlaylists,
    isSortingLibrary,
  };
}
