import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { LibraryStickyHeader } from "./LibraryStickyHeader";

interface LibrarySectionProps {
  header: ReactNode;
  /** Lies above the other sections, so that they don't cover a dragged item. */
  isSorting?: boolean;
  children: ReactNode;
}

/** One part of the library. Its title stays in sight for as long as its rows do. */
export function LibrarySection({ header, isSorting, children }: LibrarySectionProps) {
  const [frame, setFrame] = useState({ y: 0, height: 0 });
  const [headerHeight, setHeaderHeight] = useState(0);
  return (
    <View
      testID="library-section"
      style={[styles.section, isSorting && styles.sorting]}
      onLayout={({ nativeEvent: { layout } }) =>
        setFrame((last) =>
          last.y === layout.y && last.height === layout.height
            ? last
            : { y: layout.y, height: layout.height },
        )
      }
    >
      <LibraryStickyHeader
        y={frame.y}
        travel={headerHeight > 0 ? Math.max(0, frame.height - headerHeight) : 0}
      >
        <View onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)}>
          {header}
        </View>
      </LibraryStickyHeader>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ section: { paddingBottom: 24 }, sorting: { zIndex: 1 } });
