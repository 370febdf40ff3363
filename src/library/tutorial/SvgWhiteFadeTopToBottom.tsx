/*
 * Covers its parent with a gradient from transparent white at the top to solid white at 95% of the
 * height.
 */
import { StyleSheet, View } from "react-native";
import Svg, { LinearGradient, Rect, Stop } from "react-native-svg";

/** White that comes in from the top, for what lies under buttons. */
export function SvgWhiteFadeTopToBottom() {
  return (
    <View aria-hidden style={styles.fill}>
      <Svg width="100%" height="100%">
        <LinearGradient id="whiteFade" x1="0" y1="0" x2="0" y2="1">
          <Stop offset="0" stopColor="#FFFFFF" stopOpacity={0} />
          <Stop offset="0.95" stopColor="#FFFFFF" stopOpacity={1} />
        </LinearGradient>
        <Rect width="100%" height="100%" fill="url(#whiteFade)" />
      </Svg>
    </View>
  );
}

/**
 * Without "none" here, the fade would catch touches meant for what lies beneath.
 */
const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: "none" },
});
