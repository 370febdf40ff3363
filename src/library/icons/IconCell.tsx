import { Pressable, StyleSheet, View } from "react-native";
import { AppImage } from "#/design/images/AppImage";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import type { Id, PlaylistIcon } from "#/services/records";
import { CELL } from "./iconGrid";

interface IconCellProps {
  /** Without one, the cell only fills its line up. */
  icon?: PlaylistIcon;
  isSelected: boolean;
  /** The Tab key leads here; from there on the arrow keys do. */
  isEntry: boolean;
  onPress: (iconId: Id) => void;
}

export function IconCell({ icon, isSelected, isEntry, onPress }: IconCellProps) {
  if (!icon) return <View style={styles.place} />;
  return (
    <Pressable
      role="radio"
      aria-label={icon.displayName}
      aria-checked={isSelected}
      tabIndex={isEntry ? 0 : -1}
      onPress={() => onPress(icon.id)}
      style={({ pressed }) => [
        styles.place,
        styles.cell,
        isSelected && styles.selected,
        pressed && styles.pressed,
      ]}
    >
      <View style={styles.tile}>
        <AppImage name={icon.url} size={32} tintColor={atomColors.N10White} />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  place: { width: CELL, height: CELL },
  cell: {
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 16,
    borderWidth: 1,
    borderColor: atomColors.N40LightGray,
    backgroundColor: atomColors.N10White,
    ...atomShadows.two,
  },
  selected: { borderWidth: 3, borderColor: atomColors.N90EerieBlack },
  pressed: { backgroundColor: atomColors.N20Cultured },
  tile: {
    width: 56,
    height: 56,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: 12,
    backgroundColor: colorThemes.playlist.header.backgroundColor,
  },
});
