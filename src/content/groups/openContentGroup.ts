import { type NavigationProp, type ParamListBase, StackActions } from "@react-navigation/native";
import { GlobalRoutes, Routes } from "#/routes/routes";
import type { ContentGroup } from "#/services/records";
import { runWhenKeyboardIsHidden } from "./runWhenKeyboardIsHidden";

/** For each type, its screen inside the tabs and the one over them. Modules have no screen. */
const screens: Partial<Record<ContentGroup["type"], [Routes, GlobalRoutes]>> = {
  Branch: [Routes.ContentGroupBranch, GlobalRoutes.ContentGroupBranch],
  Area: [Routes.ContentGroupArea, GlobalRoutes.ContentGroupArea],
  Playlist: [Routes.ContentGroupPlaylist, GlobalRoutes.ContentGroupPlaylist],
};

type Navigation = Pick<NavigationProp<ParamListBase>, "isFocused" | "getState" | "dispatch">;

let isOpening = false;

/**
 * Opens a group's screen on top of the current one: in the same tab, or over the tabs if the current screen is there or
 * phrases are being added to a playlist. Ignores the second of two quick presses.
 */
export function openContentGroup(
  navigation: Navigation,
  { id, type }: Pick<ContentGroup, "id" | "type">,
  { addToPlaylistId, onOpened }: { addToPlaylistId?: number; onOpened?: () => void } = {},
): void {
  const screen = screens[type];
  if (!screen || isOpening || !navigation.isFocused()) return;
  const [inTab, overTabs] = screen;
  const isInTab = addToPlaylistId === undefined && navigation.getState().routeNames.includes(inTab);
  isOpening = true;
  runWhenKeyboardIsHidden(() => {
    isOpening = false;
    if (!navigation.isFocused()) return;
    const params = { contentGroupId: id, addToPlaylistId };
    navigation.dispatch(StackActions.push(isInTab ? inTab : overTabs, params));
    // After the new screen, which it would delay.
    if (onOpened) setTimeout(onOpened);
  });
}
