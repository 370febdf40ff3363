/*
 * Draws a row of equally wide bars, filled up to and including the current page. A change of
 * `currentPage` re-renders the row, and each bar whose state changes animates its own filling. It
 * is decoration for the eye and hidden from screen readers.
 */
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, withTiming } from "react-native-reanimated";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { atomColors } from "#/design/tokens/atomColors";

/** Bars that show the current page of a form. */
export function PageIndicator({ currentPage, count }: { currentPage: number; count: number }) {
  // Pages count from 0: with `currentPage` 1 and `count` 3, bars 0 and 1 are full and bar 2 is
  // empty.
  return (
    <View style={styles.row} {...hiddenFromScreenreadersProps}>
      {Array.from({ length: count }, (_, index) => (
        <Bar key={index} isFull={currentPage >= index} />
      ))}
    </View>
  );
}

function Bar({ isFull }: { isFull: boolean }) {
  // The width is a share of the track; filling takes 150 ms and emptying 100 ms.
  const filling = useAnimatedStyle(() => ({
    width: withTiming(isFull ? "100%" : "0%", { duration: isFull ? 150 : 100 }),
  }));
  return (
    <View style={styles.track}>
      <Animated.View style={[styles.filled, filling]} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", gap: 8 },
  track: {
    flex: 1,
    height: 6,
    borderRadius: 3,
    overflow: "hidden",
    backgroundColor: atomColors.N30Platinum,
  },
  filled: { height: 6, borderRadius: 3, backgroundColor: atomColors.T70PersianGreen },
});
