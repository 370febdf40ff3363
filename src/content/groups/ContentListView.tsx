import { FlashList, type FlashListProps } from "@shopify/flash-list";
import { type ReactNode, useRef } from "react";
import { StyleSheet, View, type ViewStyle } from "react-native";
import { useSharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { ListCell } from "#/design/lists/ListCell";
import { useReadingOrder } from "#/design/lists/useReadingOrder";
import { atomColors } from "#/design/tokens/atomColors";
import { ContentListEdge } from "./ContentListEdge";

export interface ContentListViewProps<Item> extends Omit<
  FlashListProps<Item>,
  "contentContainerStyle"
> {
  /** Stays above the list. */
  header?: ReactNode;
  edgeSpacingTop?: number;
  contentContainerStyle?: ViewStyle;
}

/** A list under a fixed header. */
export function ContentListView<Item>({
  header,
  edgeSpacingTop,
  contentContainerStyle,
  onScroll,
  ...list
}: ContentListViewProps<Item>) {
  const frame = useRef<View>(null);
  useReadingOrder(frame);
  const { bottom } = useSafeAreaInsets();
  const scrollY = useSharedValue(0);
  return (
    <View style={styles.frame}>
      <View style={styles.header}>
        {header}
        <ContentListEdge scrollY={scrollY} spacingTop={edgeSpacingTop} />
      </View>
      <View ref={frame} style={styles.frame}>
        <FlashList
          CellRendererComponent={ListCell}
          maintainVisibleContentPosition={{ disabled: true }}
          scrollEventThrottle={16}
          {...list}
          onScroll={(event) => {
            scrollY.set(event.nativeEvent.contentOffset.y);
            onScroll?.(event);
          }}
          contentContainerStyle={{ paddingBottom: bottom + 16, ...contentContainerStyle }}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  header: { backgroundColor: atomColors.N10White },
});
