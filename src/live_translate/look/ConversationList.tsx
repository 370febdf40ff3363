import { type RefObject, useRef } from "react";
import { FlatList, type FlatListProps, StyleSheet, View } from "react-native";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { useNewestInView } from "./useNewestInView";

/** A list of bubbles that keeps the newest one in view. Only those near the visible part are rendered. */
export function ConversationList<Bubble>({
  contentContainerStyle,
  ...props
}: FlatListProps<Bubble>) {
  const list = useRef<FlatList<Bubble>>(null);
  const newest = props.data?.[props.data.length - 1];
  return (
    <FlatList
      ItemSeparatorComponent={Gap}
      showsVerticalScrollIndicator={false}
      windowSize={7}
      scrollEventThrottle={50}
      {...props}
      {...useNewestInView(list as RefObject<FlatList | null>, newest)}
      ref={list}
      style={styles.list}
      contentContainerStyle={[styles.content, contentContainerStyle]}
    />
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: {
    ...pageColumn,
    flexGrow: 1,
    justifyContent: "flex-end",
    paddingTop: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
    // In browsers, gliding bubbles would otherwise extend the list and make it scroll.
    overflow: "hidden",
  },
  gap: { height: 12 },
});
