import { useEffect, useState } from "react";
import { Animated, StyleSheet, View } from "react-native";
import { isPhone } from "#/platform/target";
import type { Watchable } from "#/platform/Watched";

/** How far each bar follows the voice. */
const bars = [0.4, 0.65, 0.9, 0.6, 1, 0.75, 0.95, 0.7, 0.85, 0.5, 0.35];
const HEIGHT = 44;
/** Even in silence it is a wave, not a row of dots. */
const REST = 0.45;
/** A voice near the phone. */
const LOUD = 300;

interface SoundWaveProps {
  amplitude: Watchable<number>;
  color: string;
}

/** Moves with what is heard. */
export function SoundWave({ amplitude, color }: SoundWaveProps) {
  const [level] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const follow = () =>
      Animated.timing(level, {
        toValue: Math.min(1, amplitude.get() / LOUD),
        duration: 120,
        useNativeDriver: isPhone,
        isInteraction: false,
      }).start();
    follow();
    const stop = amplitude.subscribe(follow);
    return () => {
      stop();
      level.stopAnimation();
    };
  }, [amplitude, level]);
  return (
    <View style={styles.wave}>
      {bars.map((share, place) => {
        const scaleY = level.interpolate({
          inputRange: [0, 1],
          outputRange: [REST * share, share],
        });
        return (
          <Animated.View
            key={place}
            style={[styles.bar, { backgroundColor: color, transform: [{ scaleY }] }]}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  wave: { height: HEIGHT, flexDirection: "row", alignItems: "center", gap: 5 },
  bar: { width: 6, height: HEIGHT, borderRadius: 3 },
});
