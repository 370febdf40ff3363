import { useEffect, useState } from "react";
import { Animated, StyleSheet, View } from "react-native";
import { isPhone } from "#/platform/target";
import type { Watchable } from "#/state/Watched";

/** How far each bar follows the voice. */
const bars = [0.35, 0.6, 0.85, 0.55, 1, 0.7, 0.9, 0.5, 0.3];
const HEIGHT = 36;
const REST = 0.16;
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
          outputRange: [REST, Math.max(REST, share)],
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
