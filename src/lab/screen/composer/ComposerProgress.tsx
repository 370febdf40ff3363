/*
 * Draws a label on a strip and, where a value is given, a bar that covers the strip as far as the
 * value has come. The label exists twice, dark on the strip and white inside the bar. Both copies
 * are laid out over the full width of the strip, so their letters coincide and the colour changes
 * exactly at the bar's edge.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import Animated from "react-native-reanimated";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

interface ComposerProgressProps {
  label: string;
  accessibilityLabel?: string;
  value?: { min: number; max: number; now: number };
  loading?: boolean;
}

/** Fills the text field as far as something has come. The label is white where it is covered. */
export function ComposerProgress(props: ComposerProgressProps) {
  const { label, accessibilityLabel = label, value, loading = false } = props;
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  // Stays 0 until the strip is laid out, so the bar begins without a width.
  const [width, setWidth] = useState(0);
  const { min, max, now } = value ?? { min: 0, max: 0, now: 0 };
  // From 0 to 5 with 2 reached, the share is 0.4, which makes 120 of a strip 300 wide. Values
  // outside the range are clamped, and an empty range gives 0 instead of a division by zero.
  const share = max > min ? Math.min(1, Math.max(0, (now - min) / (max - min))) : 0;
  const pulses = loading && !isStill;
  // Both copies must come from here: a different size or line count would pull their letters
  // apart.
  const text = (color: string) => (
    <AppTextBoldSecondary
      fontSizeMultiplier={17 / 15}
      numberOfLines={value ? 1 : 2}
      adjustsFontSizeToFit={!!value}
      style={[styles.label, { color }]}
    >
      {label}
    </AppTextBoldSecondary>
  );
  return (
    <View
      accessible
      role={value ? "progressbar" : undefined}
      aria-label={accessibilityLabel}
      aria-busy={loading}
      {...(value && { "aria-valuemin": min, "aria-valuemax": max, "aria-valuenow": now })}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.strip}
    >
      {pulses && <Animated.View style={[styles.pulse, pulseOverStrip]} />}
      <View style={styles.line}>{text(atomColors.T90Skobeloff)}</View>
      {value && (
        <View {...hiddenFromScreenreadersProps} style={[styles.bar, { width: width * share }]}>
          {pulses && <Animated.View style={[styles.pulse, pulseOverBar]} />}
          <View style={[styles.line, { width }]}>{text(atomColors.N10White)}</View>
        </View>
      )}
    </View>
  );
}

/**
 * Fades in for 700 ms and back out for as long, without end.
 */
const pulse = (backgroundColor: string, opacity: number) =>
  ({
    backgroundColor,
    animationName: { from: { opacity: 0 }, to: { opacity } },
    animationDuration: 700,
    animationDirection: "alternate",
    animationIterationCount: "infinite",
  }) as object;
const pulseOverStrip = pulse(atomColors.T50Keppel, 0.2);
/**
 * The bar hides the pulse of the strip beneath it, so it needs one of its own.
 */
const pulseOverBar = pulse(atomColors.T100DeepJungle, 0.35);

/**
 * The bar cuts off its wider label by hiding the overflow. Digits of equal width keep the label
 * from shifting while the numbers change.
 */
const styles = StyleSheet.create({
  strip: { flex: 1, borderRadius: 20, overflow: "hidden", backgroundColor: atomColors.N20Cultured },
  pulse: StyleSheet.absoluteFill,
  line: { ...StyleSheet.absoluteFill, justifyContent: "center", paddingHorizontal: 16 },
  bar: {
    position: "absolute",
    left: 0,
    top: 0,
    bottom: 0,
    overflow: "hidden",
    backgroundColor: atomColors.T80LMRTealDark,
  },
  label: { fontVariant: ["tabular-nums"] },
});
