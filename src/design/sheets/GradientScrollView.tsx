/*
 * Wraps a scroll view, plain or for a sheet, and lays a fading edge over the side where content is
 * hidden. Layout and scroll events each bring one figure to `lookAround`, which compares it with
 * the stored others and decides which edges to show.
 */
import { useRef, useState, type ReactNode, type Ref } from "react";
import { ScrollView, StyleSheet, View, type ScrollViewProps } from "react-native";
import { BottomSheetScrollView } from "./BottomSheetScrollView";
import { FadingEdge } from "./FadingEdge";

interface GradientScrollViewProps {
  children: ReactNode;
  scrollViewProps?: ScrollViewProps;
  isInBottomSheet?: boolean;
  /** The surface that the edges fade into. */
  backgroundColor?: string;
  indicatorHeight?: number;
  ref?: Ref<ScrollView>;
}

/** Fades out where more content lies above or below. */
export function GradientScrollView({
  children,
  scrollViewProps = {},
  isInBottomSheet,
  backgroundColor = "#FFFFFF",
  indicatorHeight = 24,
  ref,
}: GradientScrollViewProps) {
  // The three figures arrive in separate events. A ref keeps them without a redraw for each scroll
  // step.
  const measured = useRef({ view: 0, content: 0, offset: 0 });
  const [more, setMore] = useState({ above: false, below: false });

  const lookAround = (change: Partial<typeof measured.current>) => {
    const { view, content, offset } = Object.assign(measured.current, change);
    const overflows = view > 0 && content > view + 2;
    // With a view of 300 and content of 500, the start shows just the lower edge. At an offset of
    // 199.5 only 0.5 is left, so the lower one goes and the upper one stays.
    const above = overflows && offset > 0;
    // Browsers round the three figures separately.
    const below = overflows && content - view - offset > 1;
    // Returning the same object spares a redraw while neither edge changes.
    setMore((shown) => (above === shown.above && below === shown.below ? shown : { above, below }));
  };

  // The caller's props can replace the first two entries but not those after them.
  const props: ScrollViewProps = {
    bounces: false,
    showsVerticalScrollIndicator: false,
    ...scrollViewProps,
    scrollEventThrottle: 8,
    // Replaces the caller's handler from the spread above, so it has to call that one itself.
    onLayout: (event) => {
      lookAround({ view: event.nativeEvent.layout.height });
      scrollViewProps.onLayout?.(event);
    },
    onScroll: (event) => {
      lookAround({ offset: event.nativeEvent.contentOffset.y });
      scrollViewProps.onScroll?.(event);
    },
  };
  const content = (
    <View
      style={styles.content}
      onLayout={(event) => lookAround({ content: event.nativeEvent.layout.height })}
    >
      {children}
    </View>
  );

  return (
    <View style={styles.frame}>
      {isInBottomSheet ? (
        <BottomSheetScrollView innerRef={ref} {...props}>
          {content}
        </BottomSheetScrollView>
      ) : (
        <ScrollView ref={ref} {...props}>
          {content}
        </ScrollView>
      )}
      {more.above ? (
        <FadingEdge edge="top" color={backgroundColor} height={indicatorHeight} />
      ) : null}
      {more.below ? (
        <FadingEdge edge="bottom" color={backgroundColor} height={indicatorHeight} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1, minHeight: 0 },
  content: { width: "100%" },
});
