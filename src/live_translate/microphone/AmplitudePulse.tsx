import { type Ref, useImperativeHandle } from "react";
import { StyleSheet } from "react-native";
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import { isWebBuild } from "#/platform/target";

export interface AmplitudePulseHandle {
  /** Swells towards a level of sound, or stays as it is when stopped. */
  animate: (level: number, isStopped?: boolean) => void;
}

interface AmplitudePulseProps {
  ref?: Ref<AmplitudePulseHandle>;
  backgroundColor?: string;
  /** At level 300. */
  maxScale?: number;
}

/** A disc behind a round button, which shows how loud it hears. */
export function AmplitudePulse({
  ref,
  backgroundColor = atomColors.R30CongoPink,
  maxScale = isWebBuild ? 1.4 : 1.2,
}: AmplitudePulseProps) {
  const level = useSharedValue(0);
  useImperativeHandle(
    ref,
    () => ({
      animate: (target, isStopped = false) => {
        if (isStopped) cancelAnimation(level);
        else level.set(withSpring(target));
      },
    }),
    [level],
  );
  const scale = useAnimatedStyle(() => ({
    transform: [{ scale: 1 + (level.get() / 300) * (maxScale - 1) }],
  }));
  return <Animated.View style={[styles.disc, { backgroundColor }, scale]} />;
}

const styles = StyleSheet.create({
  disc: { ...StyleSheet.absoluteFill, borderRadius: 100, opacity: 0.5 },
});
