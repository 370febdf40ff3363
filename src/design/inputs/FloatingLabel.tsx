import { useEffect, useState } from "react";
import { Animated, StyleSheet } from "react-native";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { AppTextSecondary } from "#/design/text/AppText";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";

const RESTING_HEIGHT = 10;
const DURATION_MS = 150;
/** Lets the styles of `browserPage` select the label. */
const mark = { dataSet: { floating: "" } } as object;

interface FloatingLabelProps {
  text: string;
  color: string;
  /** Whether the label is above the text. Otherwise it is in the text's place. */
  isRaised: boolean;
  raisedHeight: number;
  spaceAtEnd: number;
}

/** The label of a "line" field. Presses go through to the field, and screen readers find the text there. */
export function FloatingLabel(props: FloatingLabelProps) {
  const { text, color, isRaised, raisedHeight, spaceAtEnd } = props;
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const [progress] = useState(() => new Animated.Value(isRaised ? 1 : 0));
  useEffect(() => {
    const duration = reduceMotion ? 0 : DURATION_MS;
    const movement = Animated.timing(progress, {
      toValue: isRaised ? 1 : 0,
      duration,
      useNativeDriver: false,
    });
    movement.start();
    return () => movement.stop();
  }, [isRaised, reduceMotion, progress]);
  const bottom = progress.interpolate({
    inputRange: [0, 1],
    outputRange: [RESTING_HEIGHT, raisedHeight],
  });
  return (
    <Animated.View
      style={[styles.place, { bottom, right: spaceAtEnd }]}
      {...hiddenFromScreenreadersProps}
      {...mark}
    >
      <AppTextSecondary
        numberOfLines={1}
        adjustsFontSizeToFit
        maxFontSizeMultiplier={1.4}
        style={{ color }}
      >
        {text}
      </AppTextSecondary>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: "absolute", left: 0, pointerEvents: "none" },
});
