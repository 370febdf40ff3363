import { useNavigation } from "@react-navigation/native";
import ClipboardCopy from "lucide-react-native/icons/clipboard-copy";
import Images from "lucide-react-native/icons/images";
import Pen from "lucide-react-native/icons/pen";
import Plus from "lucide-react-native/icons/plus";
import { StyleSheet, View } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes, Routes } from "#/routes/routes";
import type { Playlist } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { useFeatureFlag } from "#/texts/useFeatureFlag";
import {
  type PlaylistFooterAction,
  PlaylistFooterActions,
} from "../listFooter/PlaylistFooterActions";
import { useCopyPlaylistContentToClipboard } from "../useCopyPlaylistContentToClipboard";

interface PlaylistFooterProps {
  playlist: Playlist;
  isClinicPlaylist: boolean;
  canEdit: boolean;
  hasPhrases: boolean;
  onChangeIcon: () => void;
}

/** The actions under a playlist's phrases, or a hint if the playlist is empty. */
export function PlaylistFooter(props: PlaylistFooterProps) {
  const { playlist, isClinicPlaylist, canEdit, hasPhrases } = props;
  const playlistId = playlist.id;
  const navigation = useNavigation<AppNavigation>();
  const emptyInfo = useAppText(
    isClinicPlaylist ? "playlists_emptyClinicPlaylistInfo" : "playlists_emptyPlaylistInfo",
  );
  const canExport = useFeatureFlag({ appTextKey: "playlists_copyToClipboard" });
  const { copyPlaylistContentToClipboard } = useCopyPlaylistContentToClipboard(playlist);
  const actions: PlaylistFooterAction[] = [
    {
      key: "addPhrases",
      label: useAppText("playlists_addPhrases"),
      icon: Plus,
      onPress: () =>
        navigation.navigate(GlobalRoutes.ActiveSearchOverlay, {
          context: "playlistEdit",
          playlistId,
        }),
      visible: canEdit,
    },
    {
      key: "editPlaylist",
      label: useAppText("playlists_editPlaylist"),
      icon: Pen,
      onPress: () => navigation.navigate(Routes.EditPlaylist, { playlistId, isClinicPlaylist }),
      visible: canEdit && hasPhrases,
    },
    {
      key: "exportPhrases",
      label: useAppText("playlists_copyToClipboard"),
      icon: ClipboardCopy,
      onPress: () => void copyPlaylistContentToClipboard(),
      visible: canExport && hasPhrases,
    },
    {
      key: "changeIcon",
      label: useAppText("changeIcon"),
      icon: Images,
      onPress: props.onChangeIcon,
      visible: canEdit && hasPhrases,
    },
  ];
  const shown = actions.filter(({ visible }) => visible);
  return (
    <View style={styles.footer}>
      {hasPhrases ? null : (
        <AppTextSecondary fontSizeMultiplier={0.9} style={styles.emptyInfo}>
          {emptyInfo}
        </AppTextSecondary>
      )}
      {shown.length > 0 ? <PlaylistFooterActions actions={shown} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  footer: { ...pageColumn, marginTop: 20, backgroundColor: atomColors.N10White },
  emptyInfo: {
    textAlign: "center",
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
});
