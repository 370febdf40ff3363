import { useEffect } from "react";
import { StyleSheet } from "react-native";
import Animated, {
  cancelAnimation,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";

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
  const breath = useSharedValue(0);
  useEffect(() => {
    if (isRecording) breath.set(withRepeat(withTiming(1, { duration: BREATH_MS }), -1, true));
    return () => cancelAnimation(breath);
  }, [breath, isRecording]);
  return layers.map((layer) => (
    <MistLayer key={layer} layer={layer} breath={breath} backgroundColor={backgroundColor} />
  ));
}

interface MistLayerProps {
  layer: number;
  breath: SharedValue<number>;
  backgroundColor: string;
}

function MistLayer({ layer, breath, backgroundColor }: MistLayerProps) {
  const look = useAnimatedStyle(() => ({
    opacity: 0.03 + 0.09 * breath.get(),
    transform: [{ scale: 1 + 0.08 * layer * breath.get() }],
  }));
  return <Animated.View style={[styles.layer, { backgroundColor }, look]} />;
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, borderRadius: 1000 },
});
