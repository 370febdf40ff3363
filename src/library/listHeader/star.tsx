import Star from "lucide-react-native/icons/star";
import { StyleSheet, View } from "react-native";
import Animated, { interpolate, useAnimatedStyle } from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import type { DrawingProps, DrawnAnimation } from "./InteractiveAnimationWrapper";

/** The star's share of its box, which is as large as its touch area. */
const SHARE = 20 / 48;

export function OutlineStar({ width, height, pressed }: DrawingProps) {
  return (
    <Star
      width={width * SHARE}
      height={height * SHARE}
      color={pressed ? atomColors.N40LightGray : atomColors.N10White}
    />
  );
}

export function FilledStar({ width, height, pressed }: DrawingProps) {
  const color = pressed ? atomColors.Y60LMRYellowLight : atomColors.Y40YellowCrayola;
  return <Star width={width * SHARE} height={height * SHARE} color={color} fill={color} />;
}

/** 24 frames at 60 in a second: the full star springs out of the outlined one. */
export const starAnimation: DrawnAnimation = {
  w: 48,
  h: 48,
  durationMs: 400,
  Drawing: function SpringingStar({ progress, ...box }) {
    const outline = useAnimatedStyle(() => ({ opacity: progress.get() < 0.5 ? 1 : 0 }));
    const filled = useAnimatedStyle(() => {
      const scale = interpolate(progress.get(), [0, 0.5, 0.75, 1], [0, 1.35, 0.9, 1]);
      return { opacity: progress.get() > 0 ? 1 : 0, transform: [{ scale }] };
    });
    return (
      <View style={{ width: box.width, height: box.height }}>
        <Animated.View style={[styles.layer, outline]}>
          <OutlineStar {...box} />
        </Animated.View>
        <Animated.View style={[styles.layer, filled]}>
          <FilledStar {...box} />
        </Animated.View>
      </View>
    );
  },
};

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, alignItems: "center", justifyContent: "center" },
});
