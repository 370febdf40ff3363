import { StyleSheet, View } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";

interface ProgressBarProps {
  value: number;
  maximum: number;
  /** What it tells, such as "40%". */
  text: string;
  accessibilityLabel: string;
}

export function ProgressBar({ value, maximum, text, accessibilityLabel }: ProgressBarProps) {
  const share = maximum > 0 ? Math.min(1, value / maximum) : 0;
  return (
    <View
      accessible
      role="progressbar"
      aria-label={accessibilityLabel}
      aria-valuemin={0}
      aria-valuemax={maximum}
      aria-valuenow={value}
      aria-valuetext={text}
      style={styles.track}
    >
      <View style={[styles.filled, { width: `${share * 100}%` }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    height: 8,
    borderRadius: 4,
    overflow: "hidden",
    backgroundColor: atomColors.T20LightCyan,
  },
  filled: { height: "100%", borderRadius: 4, backgroundColor: atomColors.T80LMRTealDark },
});
