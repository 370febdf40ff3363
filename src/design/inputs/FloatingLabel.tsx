import { useEffect, useRef } from "react";
import { Pressable, StyleSheet } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";

const restOffset = 10;

interface FloatingLabelProps {
  label: string;
  disabled: boolean;
  raised: boolean;
  raisedOffset: number;
  onPress: () => void;
}

/** Lies on the text line like a placeholder, and makes room once there is something to read or type. */
export function FloatingLabel({
  label,
  disabled,
  raised,
  raisedOffset,
  onPress,
}: FloatingLabelProps) {
  const progress = useSharedValue(raised ? 1 : 0);
  const wasRaised = useRef(raised);
  useEffect(() => {
    if (wasRaised.current === raised) return;
    wasRaised.current = raised;
    progress.set(withTiming(raised ? 1 : 0, { duration: 150 }));
  }, [raised, progress]);
  const position = useAnimatedStyle(() => ({
    transform: [{ translateY: -(restOffset + (raisedOffset - restOffset) * progress.get()) }],
  }));

  return (
    <Animated.View {...hiddenFromScreenreadersProps} style={[styles.label, position]}>
      <Pressable focusable={false} tabIndex={-1} accessible={false} onPress={onPress}>
        <AppTextSecondary
          maxFontSizeMultiplier={1.4}
          numberOfLines={1}
          style={{ color: disabled ? atomColors.N60SpanishGray : atomColors.N70DavysGray }}
        >
          {label}
        </AppTextSecondary>
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  label: { position: "absolute", left: 0, bottom: 0, maxWidth: "100%" },
});
