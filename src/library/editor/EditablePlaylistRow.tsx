import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppImage } from "#/design/images/AppImage";
import type { ImageName } from "#/design/images/imageNames";
import { AppTextSecondary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import type { PhraseTranslation } from "#/services/records";
import { useAppText } from "#/texts/appText";

interface EditablePlaylistRowProps {
  phrase: PhraseTranslation;
  dragHandle: ReactNode;
  isDragging: boolean;
  onRemove: (labelId: number) => void;
}

const removeSign: ImageName = "DASH_CIRCLE";

export function EditablePlaylistRow(props: EditablePlaylistRowProps) {
  const { phrase, dragHandle, isDragging, onRemove } = props;
  const text = phrase.variants[0]?.text ?? "";
  const { textScaleMultiplier } = useScaledFontSize();
  const remove = useAppText("accessibility_remove");
  return (
    <View style={[styles.row, isDragging && styles.dragging]}>
      <PressableIcon
        iconWidth={24}
        pressAreaAlignment={PressAreaAlignment.Left}
        accessibilityLabel={`${remove}: ${text}`}
        onPress={() => onRemove(phrase.id)}
      >
        {({ pressed }) => (
          <AppImage
            name={removeSign}
            size={24}
            tintColor={pressed ? atomColors.R80LmrRedDark : atomColors.R60LmrRedLight}
          />
        )}
      </PressableIcon>
      <AppTextSecondary numberOfLines={textScaleMultiplier > 1.3 ? 4 : 2} style={styles.text}>
        {text}
      </AppTextSecondary>
      {dragHandle}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    minHeight: 60,
    gap: 12,
    paddingVertical: 6,
    paddingLeft: designSystemSizes.layout.gutter,
    paddingRight: 6,
    backgroundColor: atomColors.N10White,
    borderBottomWidth: 1,
    borderBottomColor: atomColors.N30Platinum,
  },
  dragging: { backgroundColor: atomColors.N20Cultured },
  text: { flex: 1 },
});
