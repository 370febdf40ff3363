import { StyleSheet } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";

/** Parts a fixed header from the rows that have slid under it. */
export function ScrolledLine({ isShown }: { isShown: boolean }) {
  const fading = useAnimatedStyle(() => ({
    opacity: withTiming(isShown ? 1 : 0, { duration: 80 }),
  }));
  return <Animated.View pointerEvents="none" style={[styles.line, fading]} />;
}

const styles = StyleSheet.create({ line: { height: 1, backgroundColor: atomColors.N40LightGray } });
