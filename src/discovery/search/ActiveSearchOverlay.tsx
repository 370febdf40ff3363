/*
 * Wraps the search for use as a screen of its own and sets its header title. The route's
 * parameters choose between a plain search and one that fills a playlist, and that choice switches
 * focus, recent searches and survey together.
 */
import { useNavigation, useRoute } from "@react-navigation/native";
import { useEffect } from "react";
import { selectClinicPlaylists, selectDevicePlaylists } from "#/library/playlistsSection";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, foundAppTextMatch, useAppText } from "#/texts/appText";
import { ActiveSearchHoc } from "./ActiveSearch";

/** The search over the tabs, in which phrases can be added to a playlist. */
export function ActiveSearchOverlay() {
  const navigation = useNavigation<AppNavigation>();
  const params = useRoute().params as RouteParams["GlobalActiveSearchOverlay"];
  const isEditing = params?.context === "playlistEdit";
  // Stays undefined outside editing, which is how ActiveSearchHoc knows that nothing is being
  // added.
  const playlistId = isEditing ? params.playlistId : undefined;
  // The selector returns the name, a string, so the array built on each run causes no needless
  // renders.
  const name = useAppSelector(
    (state) =>
      [...selectDevicePlaylists(state), ...selectClinicPlaylists(state)].find(
        ({ id }) => id === playlistId,
      )?.name,
  );
  const editing = useAppText("playlists_editingSpecificPlaylist");
  // If the text doesn't pass foundAppTextMatch, the playlist's name alone becomes the title.
  const title =
    name && foundAppTextMatch(editing)
      ? fillPlaceholders(editing, { playlist_name: name })
      : (name ?? "");
  useEffect(() => navigation.setOptions({ headerTitle: title }), [navigation, title]);

  return (
    <ActiveSearchHoc
      addToPlaylistId={playlistId}
      autoFocusSearchBar={!isEditing}
      showRecentSearches={!isEditing}
      showSearchSurvey={!isEditing}
    />
  );
}
