import { StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { startPlaylist } from "../sheets/startPlaylist";
import { useLimitNotice } from "../sheets/useLimitNotice";
import { LibraryCreatePlaylistButton } from "./LibraryCreatePlaylistButton";

/** Offers another playlist, or tells why there can't be one more. */
export function NewPersonalPlaylist({ buttonSize }: { buttonSize: number }) {
  const limitNotice = useLimitNotice();
  if (limitNotice !== undefined)
    return <AppTextSecondary style={styles.limit}>{limitNotice}</AppTextSecondary>;
  return <LibraryCreatePlaylistButton buttonSize={buttonSize} onPress={() => startPlaylist()} />;
}

const styles = StyleSheet.create({
  limit: {
    width: "100%",
    paddingVertical: 16,
    paddingHorizontal: designSystemSizes.layout.gutter,
    color: theme.text.pale,
  },
});
