import { useState, type ReactNode, type Ref } from "react";
import {
  ScrollView,
  StyleSheet,
  View,
  type NativeScrollEvent,
  type ScrollViewProps,
} from "react-native";
import { BottomSheetScrollView } from "./BottomSheetScrollView";
import { FadingEdge } from "./FadingEdge";

export interface GradientScrollViewProps {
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
  const [viewHeight, setViewHeight] = useState(0);
  const [contentHeight, setContentHeight] = useState(0);
  const [more, setMore] = useState({ above: false, below: true });
  const overflows = viewHeight > 0 && contentHeight > viewHeight + 2;

  const lookAround = ({ contentOffset, contentSize, layoutMeasurement }: NativeScrollEvent) => {
    const above = contentOffset.y > 0;
    // Browsers round the three figures separately.
    const below = contentSize.height - layoutMeasurement.height - contentOffset.y > 1;
    if (above !== more.above || below !== more.below) setMore({ above, below });
  };

  const props: ScrollViewProps = {
    bounces: false,
    showsVerticalScrollIndicator: false,
    ...scrollViewProps,
    scrollEventThrottle: 8,
    onLayout: (event) => {
      setViewHeight(event.nativeEvent.layout.height);
      scrollViewProps.onLayout?.(event);
    },
    onScroll: (event) => {
      lookAround(event.nativeEvent);
      scrollViewProps.onScroll?.(event);
    },
  };
  const content = (
    <View
      style={styles.content}
      onLayout={(event) => setContentHeight(event.nativeEvent.layout.height)}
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
      {overflows && more.above ? (
        <FadingEdge edge="top" color={backgroundColor} height={indicatorHeight} />
      ) : null}
      {overflows && more.below ? (
        <FadingEdge edge="bottom" color={backgroundColor} height={indicatorHeight} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1, minHeight: 0 },
  content: { width: "100%" },
});
