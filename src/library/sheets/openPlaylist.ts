import { openInTab } from "#/routes/openInTab";
import { Routes, Tabs } from "#/routes/routes";

type Navigation = Parameters<typeof openInTab>[0];

/** Shows a playlist in the library's tab, from anywhere. */
export const openPlaylist = (navigation: Navigation, playlistId: number): void =>
  openInTab(navigation, Tabs.TabHome, Routes.PlaylistExternal, { playlistId });
