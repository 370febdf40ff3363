/*
 * Draws the top row of a sheet or modal: a close button at the left and a centred title that takes
 * up to two lines and shrinks to fit. The row doesn't close anything itself; a press only calls
 * `onCancelPress`. One icon size, chosen by device, drives the button, the cross and the title's
 * right padding, so the three have to change together.
 */
import X from "lucide-react-native/icons/x";
import { StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

interface BottomSheetOrModalTitleRowProps {
  /**
   * Without a title the text element still stands there and fills the row, but has no heading
   * role.
   */
  title?: string;
  onCancelPress: () => void;
  style?: StyleProp<ViewStyle>;
}

export function BottomSheetOrModalTitleRow({
  title,
  onCancelPress,
  style,
}: BottomSheetOrModalTitleRowProps) {
  const { isTablet } = useMediaQueries();
  const closeLabel = useAppText("accessibility_close");
  // The title's padding follows from this: half of `MIN_PRESSABLE_SIZE` plus 10 on a phone, plus
  // 12 on a tablet.
  const size = isTablet ? 24 : 20;
  return (
    <View style={[styles.row, style]}>
      <PressableIcon
        iconWidth={size}
        pressAreaAlignment={PressAreaAlignment.Left}
        accessibilityLabel={closeLabel}
        onPress={onCancelPress}
        style={styles.close}
      >
        {({ pressed }) => (
          <X
            width={size}
            height={size}
            color={pressed ? atomColors.N60SpanishGray : atomColors.N80Jet}
          />
        )}
      </PressableIcon>
      <AppTextBoldSecondary
        // An empty heading would give its name to the sheet.
        role={title ? "heading" : undefined}
        fontSizeMultiplier={isTablet ? 1.4 : 1.2}
        maxFontSizeMultiplier={2}
        numberOfLines={2}
        adjustsFontSizeToFit
        style={[styles.title, { paddingRight: (MIN_PRESSABLE_SIZE + size) / 2 }]}
      >
        {title}
      </AppTextBoldSecondary>
    </View>
  );
}

/**
 * The negative margin of `close` lets the button's press area reach 10 beyond its place above and
 * below, so that it adds 20 less to the height of the row.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    paddingTop: 24,
    paddingHorizontal: 24,
    marginBottom: 20,
  },
  close: { marginVertical: -10 },
  // As wide a margin at the right as the close button takes at the left.
  title: { flex: 1, textAlign: "center" },
});
