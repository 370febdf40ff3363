import { useEffect, useState, type ReactNode } from "react";
import {
  StyleSheet,
  View,
  type LayoutChangeEvent,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from "react-native";
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from "react-native-reanimated";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

export interface InfoBoxProps {
  text?: ReactNode;
  title?: string;
  backgroundColor?: "T10" | "R10";
  hide?: boolean;
  accessibilityLabel?: string;
  containerStyling?: StyleProp<ViewStyle>;
  textStyling?: StyleProp<TextStyle>;
  onLayout?: (event: LayoutChangeEvent) => void;
}

const heading = { role: "heading", "aria-level": 2 } as const;
const backgrounds = { T10: atomColors.T10MintCream, R10: atomColors.R10MistyRose };

/** A tinted note that opens and closes softly. */
export function InfoBox(props: InfoBoxProps) {
  const {
    text,
    title,
    backgroundColor,
    hide = false,
    accessibilityLabel,
    containerStyling,
    textStyling,
    onLayout,
  } = props;
  const height = useSharedValue(0);
  const heightProgress = useSharedValue(0);
  const opacity = useSharedValue(0);

  // A box that closes because its text is gone still shows that text while it fades.
  const [lastText, setLastText] = useState(text);
  if (text && text !== lastText) setLastText(text);

  useEffect(() => {
    const run = (delay: number, duration: number) =>
      withDelay(delay, withTiming(hide ? 0 : 1, { duration, easing: Easing.linear }));
    heightProgress.set(run(100, hide ? 100 : 150));
    opacity.set(run(200, hide ? 100 : 250));
  }, [hide, heightProgress, opacity]);

  const frame = useAnimatedStyle(() => {
    const progress = heightProgress.get();
    // Once open it is free to grow with its text.
    return { opacity: opacity.get(), maxHeight: progress === 1 ? 10_000 : progress * height.get() };
  });

  return (
    <Animated.View
      aria-live="polite"
      style={[styles.frame, containerStyling, frame]}
      onLayout={onLayout}
    >
      <View
        aria-label={accessibilityLabel}
        aria-hidden={hide}
        importantForAccessibility={hide ? "no-hide-descendants" : "auto"}
        onLayout={({ nativeEvent }) => height.set(nativeEvent.layout.height)}
        style={[
          styles.box,
          backgroundColor && { backgroundColor: backgrounds[backgroundColor] },
          StyleSheet.flatten(textStyling) as ViewStyle | undefined,
        ]}
      >
        {title ? (
          <AppTextBoldSecondary {...heading} fontSizeMultiplier={1.1} style={styles.title}>
            {title}
          </AppTextBoldSecondary>
        ) : null}
        <AppTextSecondary style={textStyling}>{text || lastText}</AppTextSecondary>
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: "hidden" },
  box: { padding: 16, borderRadius: 8, flexShrink: 0 },
  title: { marginBottom: 4 },
});
