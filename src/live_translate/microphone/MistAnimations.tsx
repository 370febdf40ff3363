import { useEffect, useState } from "react";
import { Animated, StyleSheet } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { isPhone } from "#/platform/target";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

const BREATH_MS = 800;
const layers = [0, 1, 2, 3, 4];

interface MistAnimationsProps {
  backgroundColor?: string;
  isRecording: boolean;
}

/** Breathes behind a round button while it listens. */
export function MistAnimations({
  backgroundColor = atomColors.R30CongoPink,
  isRecording,
}: MistAnimationsProps) {
  const [breath] = useState(() => new Animated.Value(0));
  const isBreathing = !useAppSelector(selectAccessibilityReduceMotion) && isRecording;
  useEffect(() => {
    if (!isBreathing) return undefined;
    const breathe = (toValue: number) =>
      Animated.timing(breath, {
        toValue,
        duration: BREATH_MS,
        useNativeDriver: isPhone,
        isInteraction: false,
      });
    const breaths = Animated.loop(Animated.sequence([breathe(1), breathe(0)]));
    breaths.start();
    return () => breaths.stop();
  }, [breath, isBreathing]);

  const opacity = breath.interpolate({ inputRange: [0, 1], outputRange: [0.03, 0.12] });
  return layers.map((layer) => {
    const scale = breath.interpolate({ inputRange: [0, 1], outputRange: [1, 1 + 0.08 * layer] });
    return (
      <Animated.View
        key={layer}
        style={[styles.layer, { backgroundColor, opacity, transform: [{ scale }] }]}
      />
    );
  });
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, borderRadius: 1000 },
});
