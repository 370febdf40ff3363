/*
 * Turns the stored entries, which hold only a type and an id, into items that can be shown and
 * pressed. findRecentItems does the lookup as a plain function without hooks, so it can be tested
 * without rendering. useRecentItems feeds it from the store, then replaces each subtitle key with
 * its text and adds the handlers for press and long press. The order of the entries is kept
 * throughout.
 */
import { useNavigation } from "@react-navigation/native";
import { useMemo } from "react";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { openContentGroupActions } from "#/content/groups/openContentGroupActions";
import { getPlaylistImage } from "#/library/playlistImage";
import { selectClinicPlaylists, selectDevicePlaylists } from "#/library/playlistsSection";
import { selectYourLibraryItems } from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup, Playlist, YourLibraryItem } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openPlaylistActionsBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { selectFilteredContentGroups } from "#/texts/contentGroupsSection";
import type { RecentlyUsedPlaylistEntry } from "../personalizationSection";
import { useOpenDiscoveryScreen } from "../useOpenDiscoveryScreen";

/** A content group or a playlist in which a phrase was opened lately. */
interface FoundRecentItem {
  /**
   * Contains the type as well as the id, since a group and a playlist may have the same number: 7
   * gives contentGroup-7 and external-7.
   */
  key: string;
  /**
   * An item has either a contentGroup or a playlist, never both. The handlers and the rows choose
   * their path by which one is set.
   */
  contentGroup?: ContentGroup;
  playlist?: Playlist;
  name: string;
  /**
   * Every key used here also needs an entry in the subtitles table of useRecentItems.
   */
  subtitleKey: AppTextKey;
  /** A built-in picture's name or an address. */
  icon?: string;
  /**
   * Can be true for content groups only. Playlists are always given false.
   */
  starred: boolean;
  buttonType: "area" | "playlist";
}

interface Content {
  groups: readonly ContentGroup[];
  personalPlaylists: readonly Playlist[];
  clinicPlaylists: readonly Playlist[];
  libraryItems: readonly YourLibraryItem[];
}

/** Leaves out items that are hidden now. They return with their clinic or package. */
export function findRecentItems(
  entries: readonly RecentlyUsedPlaylistEntry[],
  { groups, personalPlaylists, clinicPlaylists, libraryItems }: Content,
): FoundRecentItem[] {
  // flatMap lets an entry yield one item or none, so entries without a match vanish and the rest
  // stay in order.
  return entries.flatMap(({ type, id }): FoundRecentItem[] => {
    if (type === "contentGroup") {
      const group = groups.find((candidate) => candidate.id === id);
      // Covers two cases at once: no group with this id, where the type is undefined, and a group
      // of another type, such as "Branch".
      if (group?.type !== "Area" && group?.type !== "Playlist") return [];
      const isArea = group.type === "Area";
      return [
        {
          key: `contentGroup-${id}`,
          contentGroup: group,
          name: group.displayName,
          subtitleKey: isArea ? "area" : "playlist_lmrPlaylist",
          icon: group.image,
          starred: libraryItems.some(({ contentGroupId }) => contentGroupId === id),
          buttonType: isArea ? "area" : "playlist",
        },
      ];
    }
    const isHere = (candidate: Playlist) => candidate.id === id;
    // A personal playlist wins if both lists contain the id.
    const playlist = personalPlaylists.find(isHere) ?? clinicPlaylists.find(isHere);
    if (!playlist) return [];
    // Decides the subtitle as well as the built-in picture that getPlaylistImage may fall back to.
    const isClinicPlaylist = clinicPlaylists.some(isHere);
    return [
      {
        key: `external-${id}`,
        playlist,
        name: playlist.name,
        subtitleKey: isClinicPlaylist ? "sharedList" : "yourPlaylist",
        icon: getPlaylistImage(playlist, isClinicPlaylist),
        starred: false,
        buttonType: "playlist",
      },
    ];
  });
}

export interface RecentItem extends Omit<FoundRecentItem, "subtitleKey"> {
  subtitle: string;
  onPress: () => void;
  onLongPress: () => void;
}

/** The recently used items, newest first. */
export function useRecentItems(): RecentItem[] {
  const navigation = useNavigation<AppNavigation>();
  const openScreen = useOpenDiscoveryScreen();
  const dispatch = useAppDispatch();
  const entries = useAppSelector((state) => state.personalization.recentlyUsedPlaylists);
  const groups = useAppSelector(selectFilteredContentGroups);
  const personalPlaylists = useAppSelector(selectDevicePlaylists);
  const clinicPlaylists = useAppSelector(selectClinicPlaylists);
  const libraryItems = useAppSelector(selectYourLibraryItems);
  // The lookup runs again only when one of the five inputs changes. The mapping at the end of the
  // hook runs on every render, so the returned items are new objects each time.
  const found = useMemo(
    () => findRecentItems(entries, { groups, personalPlaylists, clinicPlaylists, libraryItems }),
    [entries, groups, personalPlaylists, clinicPlaylists, libraryItems],
  );
  // Hooks can't be called in the map below, where the number of items varies, so all four texts
  // are fetched on each render.
  const subtitles: Partial<Record<AppTextKey, string>> = {
    area: useAppText("area"),
    playlist_lmrPlaylist: useAppText("playlist_lmrPlaylist"),
    sharedList: useAppText("sharedList"),
    yourPlaylist: useAppText("yourPlaylist"),
  };

  const open = ({ contentGroup, playlist }: FoundRecentItem) => {
    // Ignores a press when this screen is no longer in front, for example a quick second tap after
    // the first has already opened something. Without it the target could be opened and logged
    // twice.
    if (!navigation.isFocused()) return;
    amplitudeLogger.logRecentlyUsedPlaylistPressed(playlist?.id, contentGroup?.id);
    if (contentGroup) openContentGroup(navigation, contentGroup);
    else if (playlist) openScreen("PlaylistExternal", { playlistId: playlist.id });
  };
  const openActions = ({ contentGroup, playlist }: FoundRecentItem) => {
    if (contentGroup) openContentGroupActions(dispatch, contentGroup);
    else if (playlist) {
      const { id, name, labels } = playlist;
      dispatch(
        openPlaylistActionsBottomSheet({
          playlistId: id,
          isClinicPlaylist: clinicPlaylists.includes(playlist),
          playlistToCopy: { name, labelsIds: labels },
        }),
      );
    }
  };
  return found.map((item) => {
    // The key is taken out because RecentItem carries the finished text in its place. The handlers
    // still receive the whole found item.
    const { subtitleKey, ...shown } = item;
    return {
      ...shown,
      subtitle: subtitles[subtitleKey] ?? "",
      onPress: () => open(item),
      onLongPress: () => openActions(item),
    };
  });
}
