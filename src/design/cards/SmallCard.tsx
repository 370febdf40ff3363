/*
 * Draws a square, selectable card with an icon above a title of up to three lines. The side is
 * fixed first from the screen size and `maxSize`, and the heights of the icon and title areas are
 * then derived from it so that both fit inside. Colours depend on the press state, so the inside
 * is a render function of the `Pressable`.
 */
import {
  Platform,
  Pressable,
  StyleSheet,
  View,
  type StyleProp,
  type ViewStyle,
} from "react-native";
import { FilledCheck } from "#/design/icons/FilledCheck";
import type { Icon } from "#/design/icons/Icon";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { theme } from "#/design/tokens/theme";

interface SmallCardProps {
  title: string;
  icon: Icon;
  onPress?: () => void;
  selected?: boolean;
  disabled?: boolean;
  /**
   * Can only make the card smaller than its usual 170 or 150, never larger.
   */
  maxSize?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/**
 * The selected state is checked first, so a selected card keeps its teal even when it is disabled.
 */
function foreground(pressed: boolean, selected?: boolean, disabled?: boolean): string {
  if (selected) return pressed ? atomColors.T100DeepJungle : atomColors.T90Skobeloff;
  return disabled || pressed ? theme.text.pale : atomColors.N80Jet;
}

export function SmallCard({
  title,
  icon: CardIcon,
  onPress,
  selected,
  disabled,
  maxSize,
  style,
  testID,
}: SmallCardProps) {
  const { isLargeScreen } = useMediaQueries();
  const { lineHeight } = useScaledFontSize(1);
  const side = Math.min(maxSize ?? Infinity, isLargeScreen ? 170 : 150);
  const onWeb = Platform.OS === "web";
  // The two areas share the side less 12, which is the padding of 4 and the border of 2 on both
  // sides. For a side of 150 the icon gets 84 and the title 54, together 138.
  const iconArea = side * 0.6 - 6;
  // On the web the icon gives up room as the line height grows, but not below 64 unless its usual
  // share is smaller. With a side of 150 and a line height of 24, 150 - 72 - 14 leaves 64.
  const iconHeight = onWeb
    ? Math.min(iconArea, Math.max(side - 3 * lineHeight - 14, 64))
    : iconArea;
  // Continuing that example, three lines want 86, but only 150 - 12 - 64 = 74 is left, so the
  // title gets 74.
  const titleHeight = onWeb
    ? Math.min(3 * lineHeight + 14, side - 12 - iconHeight)
    : side * 0.4 - 6;

  // The caller's `style` comes last and can override the look, but a size set there doesn't reach
  // the heights computed above; `maxSize` does.
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-pressed={selected ?? false}
      aria-disabled={disabled || undefined}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={[styles.card, { width: side, height: side }, selected && styles.selected, style]}
    >
      {({ pressed }) => {
        const color = foreground(pressed, selected, disabled);
        return (
          <>
            <View style={[styles.iconArea, { height: iconHeight }, pressed && styles.pressedIcon]}>
              <CardIcon width={48} height={48} strokeWidth={1.75} color={color} />
            </View>
            <View style={[styles.titleArea, { height: titleHeight }]}>
              <AppTextBoldSecondary
                numberOfLines={3}
                adjustsFontSizeToFit
                textBreakStrategy="simple"
                style={[styles.title, { color }]}
              >
                {title}
              </AppTextBoldSecondary>
            </View>
            {selected ? (
              <View style={styles.check}>
                <FilledCheck width={16} height={16} color={color} />
              </View>
            ) : null}
          </>
        );
      }}
    </Pressable>
  );
}

/**
 * The transparent border reserves its width of 2, so the content doesn't shift when selecting the
 * card colours it.
 */
const styles = StyleSheet.create({
  card: {
    ...atomShadows.three,
    backgroundColor: atomColors.N20Cultured,
    borderRadius: 8,
    padding: 4,
    borderWidth: 2,
    borderColor: "transparent",
  },
  selected: { borderColor: atomColors.T60LMRTealLight, backgroundColor: atomColors.T10MintCream },
  iconArea: { alignItems: "center", justifyContent: "flex-end", paddingBottom: 8 },
  pressedIcon: { transform: [{ scale: 0.95 }] },
  titleArea: { paddingTop: 8, paddingHorizontal: 4 },
  title: { textAlign: "center", maxHeight: "100%" },
  check: { position: "absolute", top: 8, right: 8 },
});
