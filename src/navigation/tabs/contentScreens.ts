import { atomColors } from "#/design/tokens/atomColors";
import { screens } from "../screens";
import type { ScreenEntry } from "../StackOfScreens";

export const onBlue = { darkHeader: true, backgroundColor: atomColors.B90LapisLazuli };

/** Playlists and content groups open inside the tab in which they were found. */
export const contentScreens = {
  PlaylistExternal: { view: screens.PlaylistExternal, header: "playlist", options: onBlue },
  EditPlaylist: { view: screens.EditPlaylist },
  ContentGroupBranch: { view: screens.ContentGroupBranch },
  ContentGroupPlaylist: { view: screens.ContentGroupPlaylist, header: "playlist", options: onBlue },
  ContentGroupArea: {
    view: screens.ContentGroupArea,
    header: "generic",
    options: { darkHeader: true, backgroundColor: atomColors.T90Skobeloff },
  },
} satisfies Record<string, ScreenEntry>;
