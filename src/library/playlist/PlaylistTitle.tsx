import ChevronDown from "lucide-react-native/icons/chevron-down";
import { Pressable, StyleSheet, View } from "react-native";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useAppDispatch } from "#/state/storeAccess";
import { setShowPlaylistAndAreaPicker } from "#/state/uiSection";

/** A playlist's name, which leads to the other playlists. */
export function PlaylistTitle({ name }: { name: string }) {
  const dispatch = useAppDispatch();
  const { isTablet } = useMediaQueries();
  const size = getHeaderIconSize(isTablet, 16);
  return (
    <Pressable
      role="button"
      aria-haspopup="dialog"
      onPress={() => dispatch(setShowPlaylistAndAreaPicker(true))}
      style={styles.pressArea}
    >
      {({ pressed }) => (
        <View style={[styles.line, pressed && styles.pressed]}>
          <SubScreenHeaderText big maxFontSizeMultiplier={2} style={styles.name}>
            {name}
          </SubScreenHeaderText>
          <View style={styles.chevron}>
            <ChevronDown width={size} height={size} color={atomColors.N10White} />
          </View>
        </View>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pressArea: { minHeight: MIN_PRESSABLE_SIZE, justifyContent: "center" },
  line: { flexDirection: "row", alignItems: "center", gap: 6 },
  pressed: { opacity: 0.6 },
  chevron: { flexShrink: 0 },
  name: { flexShrink: 1, color: atomColors.N10White },
});
