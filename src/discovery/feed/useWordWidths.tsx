import { type ReactNode, useState } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { AppTextBoldPrimary } from "#/design/text/AppText";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";

type Widths = Readonly<Record<string, number>>;

/** Measured widths, kept for later strips, which are then drawn without a delay. */
const memory: { widths: Widths } = { widths: {} };

function remember(key: string, width: number): Widths {
  if (memory.widths[key] !== width) memory.widths = { ...memory.widths, [key]: width };
  return memory.widths;
}

interface WordWidths {
  /** Gives the width of the longest word. Undefined until all words are measured. */
  getLongest: (words: readonly string[]) => number | undefined;
  /** An invisible layer that measures the words. It has to be rendered. */
  layer: ReactNode;
}

/** Measures words in bold text of this size. */
export function useWordWidths(
  words: readonly string[],
  size: { fontSizeMultiplier: number; maxFontSizeMultiplier: number },
): WordWidths {
  const { fontScale } = useWindowDimensions();
  const { fontSize } = useScaledFontSize(size.fontSizeMultiplier, size.maxFontSizeMultiplier);
  const [widths, setWidths] = useState(memory.widths);
  const measurementKey = (word: string) => JSON.stringify([fontSize, fontScale, word]);
  return {
    getLongest(wanted) {
      const found = wanted.map((word) => widths[measurementKey(word)]);
      return found.includes(undefined) ? undefined : Math.max(0, ...(found as number[]));
    },
    layer: (
      <View {...hiddenFromScreenreadersProps} style={styles.hidden}>
        <View style={styles.line}>
          {[...new Set(words)].map((word) => (
            <AppTextBoldPrimary
              key={measurementKey(word)}
              {...size}
              numberOfLines={1}
              onLayout={({ nativeEvent }) =>
                setWidths(remember(measurementKey(word), nativeEvent.layout.width))
              }
            >
              {word}
            </AppTextBoldPrimary>
          ))}
        </View>
      </View>
    ),
  };
}

const styles = StyleSheet.create({
  hidden: {
    position: "absolute",
    width: 1,
    height: 1,
    overflow: "hidden",
    opacity: 0,
    pointerEvents: "none",
  },
  // So wide that no word wraps.
  line: { width: 10_000, flexDirection: "row", alignItems: "flex-start" },
});
