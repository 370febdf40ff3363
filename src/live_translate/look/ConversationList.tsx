import { useRef } from "react";
import { FlatList, type FlatListProps, StyleSheet, View } from "react-native";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";

/** Bubbles under each other, the newest words in view. Only those near them are drawn. */
export function ConversationList<Bubble>({
  contentContainerStyle,
  ...props
}: FlatListProps<Bubble>) {
  const list = useRef<FlatList<Bubble>>(null);
  const heights = useRef({ all: 0, seen: 0 });
  const showEnd = () => {
    const { all, seen } = heights.current;
    list.current?.scrollToOffset({ offset: Math.max(0, all - seen), animated: false });
  };
  return (
    <FlatList
      ItemSeparatorComponent={Gap}
      showsVerticalScrollIndicator={false}
      windowSize={7}
      {...props}
      ref={list}
      style={styles.list}
      contentContainerStyle={[styles.content, contentContainerStyle]}
      onLayout={({ nativeEvent }) => {
        heights.current.seen = nativeEvent.layout.height;
        showEnd();
      }}
      onContentSizeChange={(_, height) => {
        const isLonger = height > heights.current.all;
        heights.current.all = height;
        // Whoever throws out an old bubble stays where it was.
        if (isLonger) showEnd();
      }}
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
  },
  gap: { height: 12 },
});
