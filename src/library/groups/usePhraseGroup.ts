import { useNavigation } from "@react-navigation/native";
import { useLayoutEffect } from "react";
import type { PhrasePair } from "#/content/phrasePairs";
import { setRecentlyUsedPlaylist } from "#/discovery/personalizationSection";
import type { AppNavigation } from "#/routes/params";
import type { ContentGroup } from "#/services/records";
import { useAppDispatch } from "#/state/storeAccess";
import { useListActions } from "../listHeader/useListActions";

/** Shared by the screens of areas and of ready-made playlists. */
export function usePhraseGroup(contentGroup: ContentGroup, addToPlaylistId?: number) {
  const { id, displayName } = contentGroup;
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  useLayoutEffect(
    () => navigation.setOptions({ headerTitle: displayName }),
    [navigation, displayName],
  );
  const isAdding = addToPlaylistId !== undefined;
  return {
    isAdding,
    actions: useListActions(undefined, contentGroup),
    toRows: (pairs: PhrasePair[]) =>
      isAdding ? pairs.map((pair) => ({ ...pair, addToList: true as const })) : pairs,
    rememberUse: () =>
      dispatch(setRecentlyUsedPlaylist({ playlist: { type: "contentGroup", id } })),
  };
}
