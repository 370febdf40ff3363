import { useLayoutEffect, useRef } from "react";
import {
  FlatList,
  type FlatListProps,
  type NativeScrollEvent,
  StyleSheet,
  View,
} from "react-native";
import { showEnd } from "#/design/lists/showEnd";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";

/** Whoever looks something up isn't pulled away from it, but nobody has to scroll back either. */
const LOOK_UP_MS = 5000;
const NEAR_END = 80;

/** Bubbles under each other, the newest words in view. Only those near them are drawn. */
export function ConversationList<Bubble>({
  contentContainerStyle,
  ...props
}: FlatListProps<Bubble>) {
  const list = useRef<FlatList<Bubble>>(null);
  const lookedUpAt = useRef(-Infinity);
  const follow = () => {
    if (Date.now() - lookedUpAt.current > LOOK_UP_MS) showEnd(list.current as FlatList | null);
  };
  const newest = props.data?.[props.data.length - 1];
  useLayoutEffect(follow, [newest]);
  const place = useRef(0);
  const notePlace = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) => {
    const left = contentSize.height - layoutMeasurement.height - contentOffset.y;
    // Only people scroll upwards. What has just come lies below the end that the list knows.
    if (left <= NEAR_END) lookedUpAt.current = -Infinity;
    else if (contentOffset.y < place.current) lookedUpAt.current = Date.now();
    place.current = contentOffset.y;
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
      onLayout={follow}
      onContentSizeChange={follow}
      onScroll={({ nativeEvent }) => notePlace(nativeEvent)}
      scrollEventThrottle={50}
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
