import { useState } from "react";
import { selectCurrentRouteParams } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import { ContentGroupType, selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { colorThemes, ColorThemeType, type ColorTheme } from "./colorThemes";

function selectRouteColorTheme(state: RootState): `${ColorThemeType}` | undefined {
  const params: Record<string, unknown> = selectCurrentRouteParams(state) ?? {};
  if (params.contentGroupId) {
    const type = selectNormalizedContentGroups(state)[Number(params.contentGroupId)]?.type;
    if (type === ContentGroupType.Branch) return ColorThemeType.branch;
    return type === ContentGroupType.Playlist ? ColorThemeType.playlist : ColorThemeType.area;
  }
  return params.playlistId ? ColorThemeType.playlist : undefined;
}

/** Colours of the given kind of content, or of what the current route shows; on other routes a view keeps its last ones. */
export function useColorTheme(type?: `${ColorThemeType}`): ColorTheme {
  const wanted = useAppSelector((state) => type ?? selectRouteColorTheme(state));
  const [last, setLast] = useState<`${ColorThemeType}`>(ColorThemeType.area);
  if (wanted && wanted !== last) setLast(wanted);
  return colorThemes[wanted ?? last];
}
