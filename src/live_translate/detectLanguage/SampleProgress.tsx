/*
 * Draws a bar that fills evenly over SAMPLE_MS, the same constant that ends the recording in
 * LanguageDetector.
 */
import { useEffect } from "react";
import { StyleSheet, View } from "react-native";
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import { atomColors } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";
import { SAMPLE_MS } from "./LanguageDetector";

/** Fills while the sample is recorded. */
export function SampleProgress({ isRecording }: { isRecording: boolean }) {
  // The track keeps its place without a colour between recordings, so nothing around it moves.
  // Mounting Filling anew starts each recording from 0.
  return (
    <View style={[styles.track, isRecording && styles.visible]}>
      {isRecording ? <Filling /> : null}
    </View>
  );
}

function Filling() {
  const progress = useSharedValue(0);
  useEffect(() => {
    // Never keeps the bar moving even when the system asks for reduced motion; otherwise it would
    // be full at once.
    const pace = { duration: SAMPLE_MS, easing: Easing.linear, reduceMotion: ReduceMotion.Never };
    progress.set(withTiming(1, pace));
  }, [progress]);
  const width = useAnimatedStyle(() => ({ width: `${progress.get() * 100}%` }));
  return <Animated.View style={[styles.filling, width]} />;
}

const styles = StyleSheet.create({
  track: { width: "50%", height: 6, borderRadius: 3, overflow: "hidden" },
  visible: { backgroundColor: atomColors.N30Platinum },
  filling: { height: "100%", borderRadius: 3, backgroundColor: theme.primary },
});
