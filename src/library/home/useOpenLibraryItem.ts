import { StackActions, useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { openContentGroup } from "#/content/groups/openContentGroup";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { LibraryListItem } from "../items/LibraryListItem";

/** Opens a list on top of the library. Of two quick presses the second does nothing. */
export function useOpenLibraryItem() {
  const navigation = useNavigation<AppNavigation>();
  return useCallback(
    ({ contentGroupId, playlistId, type }: LibraryListItem) => {
      if (contentGroupId && type) openContentGroup(navigation, { id: contentGroupId, type });
      else if (playlistId && navigation.isFocused())
        navigation.dispatch(StackActions.push(Routes.PlaylistExternal, { playlistId }));
    },
    [navigation],
  );
}
