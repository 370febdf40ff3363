import { type ComponentType, useEffect, useRef } from "react";
import { StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { Easing, type SharedValue, useSharedValue, withTiming } from "react-native-reanimated";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

export interface DrawingProps {
  width: number;
  height: number;
  pressed: boolean;
}

/** A drawing that moves from its inactive look (0) to its active one (1). */
export interface DrawnAnimation {
  w: number;
  h: number;
  durationMs: number;
  Drawing: ComponentType<DrawingProps & { progress: SharedValue<number> }>;
}

export interface InteractiveAnimationProps {
  source: DrawnAnimation;
  isActive: boolean;
  pressed: boolean;
  /** Shown in place of the animation when the device asks for reduced motion. */
  InactiveFallbackIllustration: ComponentType<DrawingProps>;
  ActiveFallbackIllustration: ComponentType<DrawingProps>;
  width: number;
  animationScale?: number;
  speed?: number;
  style?: StyleProp<ViewStyle>;
}

/** Plays an animation once when a control becomes active. It becomes inactive without an animation. */
export function InteractiveAnimationWrapper({
  source,
  isActive,
  pressed,
  InactiveFallbackIllustration,
  ActiveFallbackIllustration,
  width,
  animationScale = 1,
  speed = 1,
  style,
}: InteractiveAnimationProps) {
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const progress = useSharedValue(isActive ? 1 : 0);
  const wasActive = useRef(isActive);
  const { w, h, durationMs, Drawing } = source;
  useEffect(() => {
    const isTurnedOn = isActive && !wasActive.current;
    wasActive.current = isActive;
    if (!isTurnedOn || reduceMotion) {
      progress.set(isActive ? 1 : 0);
      return;
    }
    progress.set(0);
    progress.set(withTiming(1, { duration: durationMs / speed, easing: Easing.linear }));
  }, [isActive, reduceMotion, progress, durationMs, speed]);

  const box = { width, height: (width * h) / w };
  const Still = isActive ? ActiveFallbackIllustration : InactiveFallbackIllustration;
  return (
    <View style={[styles.box, box, style]}>
      {reduceMotion ? (
        <Still {...box} pressed={pressed} />
      ) : (
        <View style={{ transform: [{ scale: animationScale }] }}>
          <Drawing {...box} pressed={pressed} progress={progress} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: "center", justifyContent: "center", overflow: "hidden" },
});
