import { type RefObject, useRef } from "react";
import { FlatList, type FlatListProps, StyleSheet, View } from "react-native";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { useNewestInView } from "./useNewestInView";

/** Bubbles under each other, the newest words in view. Only those near them are drawn. */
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
    // In browsers, bubbles that glide would else make the list longer, and it would scroll after them.
    overflow: "hidden",
  },
  gap: { height: 12 },
});
