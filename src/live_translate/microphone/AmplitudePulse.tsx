/*
 * Draws a half-transparent disc whose size follows a sound level. The parent sends levels through
 * the ref's `animate`, which moves a single animated value, so the disc changes without a new
 * render.
 */
import { type Ref, useImperativeHandle, useState } from "react";
import { Animated, StyleSheet } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { isPhone, isWebBuild } from "#/platform/target";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { getStore } from "#/state/storeHandle";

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
  const [level] = useState(() => new Animated.Value(0));
  useImperativeHandle(
    ref,
    () => ({
      // Reduced motion is looked up at each call, so a change of the setting counts from the next
      // level on. The disc then jumps to its size instead of springing.
      animate: (toValue, isStopped = false) => {
        if (isStopped) level.stopAnimation();
        else if (selectAccessibilityReduceMotion(getStore().getState())) level.setValue(toValue);
        else
          Animated.spring(level, {
            toValue,
            useNativeDriver: isPhone,
            isInteraction: false,
          }).start();
      },
    }),
    [level],
  );
  // On the web, level 150 gives a scale of 1.2 and level 300 gives 1.4. Interpolation isn't
  // clamped, so louder levels grow beyond `maxScale`.
  const scale = level.interpolate({ inputRange: [0, 300], outputRange: [1, maxScale] });
  return <Animated.View style={[styles.disc, { backgroundColor, transform: [{ scale }] }]} />;
}

const styles = StyleSheet.create({
  disc: { ...StyleSheet.absoluteFill, borderRadius: 100, opacity: 0.5 },
});
