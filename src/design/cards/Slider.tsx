/*
 * Draws a slider that holds no value itself: it shows `value` and reports changes through
 * `onValueChange`. Drags and the increment and decrement actions of screen readers both go through
 * `nearestStep`, which rounds to a step and keeps the result in range. The only state is the
 * measured width, needed to turn a finger's position into a value.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { nearestStep, type SliderProps } from "./sliderSteps";

/**
 * Used in the position arithmetic as well as in the style; the two must agree, or the thumb drifts
 * away from the finger.
 */
const thumbSize = 28;

export function Slider(props: SliderProps) {
  const { value, onValueChange, minimumValue, maximumValue, step, accessibilityLabel } = props;
  const [width, setWidth] = useState(0);
  const part = (value - minimumValue) / (maximumValue - minimumValue);

  // The thumb's centre travels from 14 to `width - 14`. With a width of 228 and a range from 0 to
  // 10, `x` = 114 gives (114 - 14) / 200 = 0.5, so 5. Positions beyond the ends are clamped by
  // `nearestStep`.
  const moveTo = (x: number) => {
    const wanted =
      minimumValue + ((x - thumbSize / 2) / (width - thumbSize)) * (maximumValue - minimumValue);
    const next = nearestStep(wanted, props);
    // A finger moving within one step yields the same value again and again, which isn't reported.
    if (next !== value) onValueChange(next);
  };
  const change = (difference: number) => onValueChange(nearestStep(value + difference, props));

  // `runOnJS` is needed because the callbacks call React code. `onBegin` fires on touch, before
  // the 6 points of sideways movement that start the drag, so a mere tap moves the thumb too.
  const drag = Gesture.Pan()
    .runOnJS(true)
    .activeOffsetX([-6, 6])
    .onBegin(({ x }) => moveTo(x))
    .onUpdate(({ x }) => moveTo(x));

  return (
    <GestureDetector gesture={drag}>
      <View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel={accessibilityLabel}
        accessibilityValue={{ text: String(value) }}
        accessibilityActions={[{ name: "increment" }, { name: "decrement" }]}
        onAccessibilityAction={({ nativeEvent }) =>
          change(nativeEvent.actionName === "increment" ? step : -step)
        }
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={styles.area}
      >
        <View style={styles.track}>
          <View style={[styles.filled, { width: `${part * 100}%` }]} />
        </View>
        <View style={[styles.thumb, { left: part * Math.max(0, width - thumbSize) }]} />
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  area: { width: "100%", height: 48, justifyContent: "center" },
  track: {
    height: 6,
    borderRadius: 3,
    backgroundColor: atomColors.N40LightGray,
    overflow: "hidden",
  },
  filled: { height: 6, backgroundColor: atomColors.T70PersianGreen },
  thumb: {
    ...atomShadows.two,
    position: "absolute",
    width: thumbSize,
    height: thumbSize,
    borderRadius: thumbSize / 2,
    backgroundColor: atomColors.N10White,
    borderWidth: 2,
    borderColor: atomColors.T70PersianGreen,
  },
});
