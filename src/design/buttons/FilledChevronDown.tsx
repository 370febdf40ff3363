/*
 * Draws a downward chevron inside a filled circle, both scaled from `size`: at 24 the corner
 * radius is 12 and the chevron is 16 wide.
 */
import ChevronDown from "lucide-react-native/icons/chevron-down";
import { StyleSheet, View } from "react-native";

interface FilledChevronDownProps {
  size: number;
  backgroundColor?: string;
  foregroundColor?: string;
}

export function FilledChevronDown({
  size,
  backgroundColor,
  foregroundColor,
}: FilledChevronDownProps) {
  return (
    <View
      style={[
        styles.circle,
        { width: size, height: size, borderRadius: size / 2, backgroundColor },
      ]}
    >
      <ChevronDown
        width={size / 1.5}
        height={size / 1.5}
        strokeWidth={3}
        color={foregroundColor}
        style={styles.chevron}
      />
    </View>
  );
}

/**
 * `top` moves the chevron one unit below the exact centre without affecting the layout.
 */
const styles = StyleSheet.create({
  circle: { alignItems: "center", justifyContent: "center" },
  chevron: { top: 1 },
});
