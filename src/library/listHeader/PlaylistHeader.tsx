import { useRoute } from "@react-navigation/native";
import EllipsisIcon from "lucide-react-native/icons/ellipsis";
import type { RootState } from "#/state/RootState";
import { getContentGroupLabelIds } from "#/content/contentGroupLabels";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { GenericHeaderSetting } from "#/design/headers/GenericHeaderSetting";
import type { StackHeaderProps } from "#/design/headers/StackHeaderOptions";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import type { ContentGroup } from "#/services/records";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { openPlaylistActionsBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { selectNormalizedContentGroups } from "#/texts/contentGroupsSection";
import { selectPlaylistById } from "../playlistsSection";

interface Params {
  playlistId?: number;
  contentGroupId?: number;
  addToPlaylistId?: number;
}

/** The header of a playlist's screen, with a button for the playlist's actions. */
export function PlaylistHeader({ options, route }: StackHeaderProps) {
  return (
    <GenericHeaderSetting
      route={route}
      options={{ ...options, headerRight: () => <OptionsButton /> }}
    />
  );
}

function OptionsButton() {
  const params = (useRoute().params ?? {}) as Params;
  const { isTablet } = useMediaQueries();
  const { genericIcons } = useColorTheme("playlist").header;
  const label = useAppText("accessibility_playlistOptions");
  const size = getHeaderIconSize(isTablet, 28);
  const isThere = useAppSelector(
    (state) => !!selectPlaylistById(state, params.playlistId) || !!selectReadyMade(state, params),
  );
  if (params.addToPlaylistId !== undefined || !isThere) return null;
  return (
    <PressableIcon
      iconWidth={size}
      pressAreaAlignment={PressAreaAlignment.Right}
      accessibilityLabel={label}
      onPress={() => openActions(params)}
    >
      {({ pressed }) => (
        <EllipsisIcon
          width={size}
          height={size}
          color={pressed ? genericIcons.pressed : genericIcons.normal}
        />
      )}
    </PressableIcon>
  );
}

function selectReadyMade(state: RootState, { contentGroupId }: Params): ContentGroup | undefined {
  if (contentGroupId === undefined) return undefined;
  const group = selectNormalizedContentGroups(state)[contentGroupId];
  return group?.type === "Playlist" ? group : undefined;
}

function openActions(params: Params): void {
  const { getState, dispatch } = getStore();
  const found = selectPlaylistById(getState(), params.playlistId);
  const group = selectReadyMade(getState(), params);
  const accessedFromWithinPlaylist = true;
  if (found) {
    const { playlist, isClinicPlaylist } = found;
    const { id, name, labels, originalContentGroupId } = playlist;
    dispatch(
      openPlaylistActionsBottomSheet({
        playlistId: id,
        isClinicPlaylist,
        playlistToCopy: { name, labelsIds: labels, originalContentGroupId },
        accessedFromWithinPlaylist,
      }),
    );
  } else if (group) {
    const { id, displayName } = group;
    dispatch(
      openPlaylistActionsBottomSheet({
        contentGroupPlaylistId: id,
        isClinicPlaylist: false,
        playlistToCopy: {
          name: displayName,
          labelsIds: getContentGroupLabelIds(group),
          originalContentGroupId: id,
        },
        accessedFromWithinPlaylist,
      }),
    );
  }
}
