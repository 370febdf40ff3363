import { StyleSheet } from "react-native";
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";

interface ContentListEdgeProps {
  /** How far the list below is scrolled. */
  scrollY: SharedValue<number>;
  spacingTop?: number;
}

/** The line under a list's fixed header. It becomes longer and darker when the list is scrolled. */
export function ContentListEdge({ scrollY, spacingTop = 0 }: ContentListEdgeProps) {
  const line = useAnimatedStyle(() => ({
    transform: [{ scaleX: interpolate(scrollY.get(), [0, 24], [0.4, 1], "clamp") }],
    opacity: interpolate(scrollY.get(), [0, 24], [0.5, 1], "clamp"),
  }));
  return (
    <Animated.View pointerEvents="none" style={[styles.line, { marginTop: spacingTop }, line]} />
  );
}

const styles = StyleSheet.create({ line: { height: 1, backgroundColor: atomColors.N40LightGray } });
