import Plus from "lucide-react-native/icons/plus";
import { Pressable, StyleSheet, View } from "react-native";
import { insideRing } from "#/design/buttons/insideRing";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { useLibraryDisplayMode } from "../frame/displayMode";
import { getIconSize } from "../items/iconSize";

interface LibraryCreatePlaylistButtonProps {
  buttonSize: number;
  onPress: () => void;
}

/** Creates a playlist. Stands behind a section's lists and looks like one of them. */
export function LibraryCreatePlaylistButton(props: LibraryCreatePlaylistButtonProps) {
  const { buttonSize, onPress } = props;
  const { isTablet, width } = useMediaQueries();
  const label = useAppText("createPlaylist");
  const color = atomColors.B90LapisLazuli;
  if (useLibraryDisplayMode() === "cards") {
    const side = isTablet ? 70 : 55;
    return (
      <Pressable
        role="button"
        aria-label={label}
        onPress={onPress}
        // In the middle of the tiles beside it.
        style={[styles.cell, { width: buttonSize, paddingTop: (getIconSize(width) - side) / 2 }]}
      >
        {({ pressed }) => (
          <View
            style={[
              styles.round,
              { width: side, height: side, transform: [{ scale: pressed ? 0.95 : 1 }] },
            ]}
          >
            <Plus width={25} height={25} color={color} />
          </View>
        )}
      </Pressable>
    );
  }
  const side = isTablet ? 52 : 48;
  const iconSize = isTablet ? 26 : 20;
  return (
    <Pressable
      {...insideRing}
      role="button"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={[styles.outlined, { width: side, height: side }]}>
        <Plus width={iconSize} height={iconSize} color={color} />
      </View>
      <AppTextBoldSecondary style={styles.label}>{label}</AppTextBoldSecondary>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  cell: { alignItems: "center", marginBottom: 16, borderRadius: 12 },
  round: {
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 35,
    backgroundColor: atomColors.B10FrostBlue,
  },
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: designSystemSizes.layout.spacing,
    minHeight: 72,
    paddingVertical: 10,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  pressed: { backgroundColor: atomColors.N30Platinum },
  outlined: {
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 26,
    borderWidth: 1.5,
    borderColor: atomColors.B90LapisLazuli,
  },
  label: { flex: 1, color: atomColors.B90LapisLazuli },
});
