import { StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { openAddNewPlaylistBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { playlistLimitation, selectDevicePlaylistsRaw } from "../playlistsSection";
import { LibraryCreatePlaylistButton } from "./LibraryCreatePlaylistButton";

/** Offers another playlist, or tells why there can't be one more. */
export function NewPersonalPlaylist({ buttonSize }: { buttonSize: number }) {
  const dispatch = useAppDispatch();
  const isFull = useAppSelector(
    (state) => selectDevicePlaylistsRaw(state).length >= playlistLimitation,
  );
  const limit = useAppText("playlists_limitReachedBody");
  if (isFull) return <AppTextSecondary style={styles.limit}>{limit}</AppTextSecondary>;
  return (
    <LibraryCreatePlaylistButton
      buttonSize={buttonSize}
      onPress={() => dispatch(openAddNewPlaylistBottomSheet())}
    />
  );
}

const styles = StyleSheet.create({
  limit: {
    width: "100%",
    paddingVertical: 16,
    paddingHorizontal: designSystemSizes.layout.gutter,
    color: theme.text.pale,
  },
});
