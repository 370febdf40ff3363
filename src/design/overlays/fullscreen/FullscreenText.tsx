import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { GradientScrollView } from "#/design/sheets/GradientScrollView";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useScaledFontSize } from "#/design/text/useScaledFontSize";
import { atomColors } from "#/design/tokens/atomColors";
import { LargestText } from "./LargestText";

const SIDE_PADDING = 24;

/** How many times the normal size the text starts at, and the least it may shrink to. */
function typeRange({ isTablet, isGiantScreen }: { isTablet: boolean; isGiantScreen: boolean }) {
  const start = isGiantScreen ? 4.667 : isTablet ? 4 : 6;
  return { start, smallestFit: (isTablet ? 1.9 : 1.733) / start };
}

interface FullscreenTextProps {
  text: string;
  language?: string;
  /** Height that the play button takes; none until it is known. */
  reservedBottom?: number;
}

export function FullscreenText({ text, language, reservedBottom }: FullscreenTextProps) {
  const screen = useMediaQueries();
  const { start, smallestFit } = typeRange(screen);
  const { fontSize: startSize } = useScaledFontSize(start);
  const [viewportHeight, setViewportHeight] = useState(0);
  const [contentHeight, setContentHeight] = useState(0);

  const widest = screen.isGiantScreen ? 680 : screen.isTablet ? 560 : Infinity;
  const columnWidth = Math.min(screen.width - 2 * SIDE_PADDING, widest);
  const availableHeight = Math.max(0, viewportHeight - (reservedBottom ?? viewportHeight));
  const scrolls = contentHeight > availableHeight + 1;

  return (
    <View
      style={styles.viewport}
      onLayout={(event) => setViewportHeight(event.nativeEvent.layout.height)}
    >
      <View style={[styles.scrollArea, { marginBottom: reservedBottom }]}>
        <GradientScrollView
          backgroundColor={atomColors.N10White}
          indicatorHeight={Math.min(300, Math.max(24, Math.round(viewportHeight * 0.48)))}
          scrollViewProps={{
            contentContainerStyle: [styles.content, scrolls && styles.scrollEnd],
            // Without it the keyboard could not reach the rest of a long text.
            tabIndex: scrolls ? 0 : undefined,
          }}
        >
          <View
            style={[styles.column, { maxWidth: columnWidth }]}
            onLayout={(event) => setContentHeight(event.nativeEvent.layout.height)}
          >
            <LargestText
              text={text}
              language={language}
              startSize={startSize}
              smallestFit={smallestFit}
              columnWidth={columnWidth}
              availableHeight={availableHeight}
            />
          </View>
        </GradientScrollView>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  viewport: { flex: 1 },
  scrollArea: { flex: 1 },
  content: { alignItems: "center" },
  scrollEnd: { paddingBottom: 64 },
  column: { width: "100%", alignSelf: "center" },
});
