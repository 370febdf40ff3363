/*
 * Draws a rounded chip that can be a mere label or a toggle button. The chip is built first and is
 * returned as it is when there is no `onSelected`; otherwise a `Pressable` wraps it. If a pressed
 * border colour is given, the handlers of the `Pressable` move a shared progress value between 0
 * and 1, and the chip's border reads it to blend its colour. The content is the same in each of
 * these cases.
 */
import type { ReactNode } from "react";
import {
  Pressable,
  StyleSheet,
  View,
  type AccessibilityProps,
  type StyleProp,
  type ViewStyle,
} from "react-native";
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import type { Icon } from "#/design/icons/Icon";
import { AppTextBoldPrimary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";

interface PillProps {
  label: string;
  selected?: boolean;
  onSelected?: () => void;
  style?: StyleProp<ViewStyle>;
  /**
   * Wins over the default colours of both the selected and the unselected state.
   */
  textColor?: string;
  /** The border turns to it while a finger is down. */
  pressedBorderColor?: string;
  icon?: Icon;
  small?: boolean;
  forceSingleLine?: boolean;
  /**
   * Used only together with `onSelected`. They are spread after the default role and label and can
   * replace them, but before the press handlers, which they can't.
   */
  accessibilityProps?: AccessibilityProps;
  capitalize?: boolean;
}

export function Pill(props: PillProps) {
  const { label, selected, onSelected, style, pressedBorderColor, small, accessibilityProps } =
    props;
  // Created here, above the early return, because hooks must run on each render, and because the
  // press handlers and the border both need the same value.
  const pressProgress = useSharedValue(0);

  // Later styles win, so the caller's `style` can override the selected look, including the border
  // colour from which the fade starts.
  const chipStyle = [
    styles.chip,
    small && styles.smallChip,
    selected && styles.selectedChip,
    style,
  ];
  // The animated border is a component of its own so that its hook runs only for chips that need
  // it, without a conditional hook in `Pill`.
  const chip = pressedBorderColor ? (
    <FadingBorder
      style={chipStyle}
      pressedBorderColor={pressedBorderColor}
      pressProgress={pressProgress}
    >
      <PillContent {...props} />
    </FadingBorder>
  ) : (
    <View style={chipStyle}>
      <PillContent {...props} />
    </View>
  );

  if (!onSelected) return chip;
  const fade = (value: number) => pressProgress.set(withTiming(value, { duration: 100 }));
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-pressed={selected}
      // React Native ignores `aria-pressed`.
      aria-selected={selected}
      {...accessibilityProps}
      onPress={onSelected}
      onPressIn={pressedBorderColor ? () => fade(1) : undefined}
      onPressOut={pressedBorderColor ? () => fade(0) : undefined}
      style={styles.pressArea}
    >
      {chip}
    </Pressable>
  );
}

function PillContent({
  label,
  selected,
  textColor,
  icon: PillIcon,
  small,
  forceSingleLine,
  capitalize,
}: PillProps) {
  const color = textColor ?? (selected ? atomColors.N10White : atomColors.N70DavysGray);
  return (
    <>
      {PillIcon ? <PillIcon width={16} height={16} color={color} /> : null}
      <AppTextBoldPrimary
        fontSizeMultiplier={small ? 0.8 : 1}
        maxFontSizeMultiplier={1.4}
        numberOfLines={forceSingleLine ? 1 : undefined}
        style={[styles.label, { color, textTransform: capitalize ? "capitalize" : "none" }]}
      >
        {label}
      </AppTextBoldPrimary>
    </>
  );
}

interface FadingBorderProps {
  children: ReactNode;
  style: StyleProp<ViewStyle>;
  pressedBorderColor: string;
  pressProgress: { get(): number };
}

function FadingBorder({ children, style, pressedBorderColor, pressProgress }: FadingBorderProps) {
  // The style is a nested list, so it is flattened to find the border colour that actually
  // applies.
  const { borderColor } = StyleSheet.flatten(style);
  // A platform colour is an object that can't be blended here, so anything but a string falls back
  // to the default grey. A selected chip has "transparent" and fades in from there.
  const restingColor = typeof borderColor === "string" ? borderColor : atomColors.N70DavysGray;
  // The progress is read inside the animated style, so the border changes without a React render.
  // At 0 it has the resting colour, at 1 the pressed one.
  const border = useAnimatedStyle(() => ({
    borderColor: interpolateColor(pressProgress.get(), [0, 1], [restingColor, pressedBorderColor]),
  }));
  return <Animated.View style={[style, border]}>{children}</Animated.View>;
}

/**
 * The minimum size lies on the press area and not on the chip, so a small chip can look small and
 * still be easy to hit.
 */
const styles = StyleSheet.create({
  pressArea: {
    maxWidth: "100%",
    minHeight: MIN_PRESSABLE_SIZE,
    minWidth: MIN_PRESSABLE_SIZE,
    justifyContent: "center",
    borderRadius: 30,
  },
  chip: {
    maxWidth: "100%",
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    borderRadius: 30,
    borderWidth: 1,
    borderColor: atomColors.N70DavysGray,
    backgroundColor: atomColors.N10White,
    paddingHorizontal: 24,
    paddingVertical: 9,
  },
  smallChip: { paddingHorizontal: 12, paddingVertical: 8 },
  selectedChip: { backgroundColor: atomColors.N70DavysGray, borderColor: "transparent" },
  label: { flexShrink: 1 },
});
