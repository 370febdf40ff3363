import { useEffect, useState } from "react";
import { Animated, StyleSheet, View } from "react-native";
import { isPhone } from "#/platform/target";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

const ROUND_MS = 900;
const dots = [0, 1, 2];

/** Something is on its way. */
export function ThinkingDots({ color }: { color: string }) {
  const [round] = useState(() => new Animated.Value(0));
  const isStill = useAppSelector(selectAccessibilityReduceMotion);
  useEffect(() => {
    if (isStill) return undefined;
    const rounds = Animated.loop(
      Animated.timing(round, {
        toValue: 1,
        duration: ROUND_MS,
        useNativeDriver: isPhone,
        isInteraction: false,
      }),
    );
    rounds.start();
    return () => rounds.stop();
  }, [isStill, round]);
  return (
    <View style={styles.dots}>
      {dots.map((dot) => {
        const turn = 0.15 + dot * 0.2;
        const opacity = round.interpolate({
          inputRange: [0, turn, turn + 0.2, 1],
          outputRange: [0.3, 1, 0.3, 0.3],
        });
        return (
          <Animated.View
            key={dot}
            style={[styles.dot, { backgroundColor: color, opacity: isStill ? 1 : opacity }]}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  dots: { flexDirection: "row", alignItems: "center", gap: 8 },
  dot: { width: 14, height: 14, borderRadius: 7 },
});
