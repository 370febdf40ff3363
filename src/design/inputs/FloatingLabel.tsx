import { useEffect, useRef, useState } from "react";
import { Animated, Pressable, StyleSheet } from "react-native";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { isPhone } from "#/platform/target";

const restOffset = 10;

interface FloatingLabelProps {
  label: string;
  disabled: boolean;
  raised: boolean;
  raisedOffset: number;
  /** Kept free beside it. */
  spaceAtEnd: number;
  onPress: () => void;
}

/** Lies on the text line like a placeholder, and makes room once there is something to read or type. */
export function FloatingLabel({
  label,
  disabled,
  raised,
  raisedOffset,
  spaceAtEnd,
  onPress,
}: FloatingLabelProps) {
  const [progress] = useState(() => new Animated.Value(raised ? 1 : 0));
  const duration = useAppSelector(selectAccessibilityReduceMotion) ? 0 : 150;
  const wasRaised = useRef(raised);
  useEffect(() => {
    if (wasRaised.current === raised) return;
    wasRaised.current = raised;
    const move = { toValue: raised ? 1 : 0, duration, useNativeDriver: isPhone };
    Animated.timing(progress, move).start();
  }, [raised, progress, duration]);
  const outputRange = [-restOffset, -raisedOffset];
  const translateY = progress.interpolate({ inputRange: [0, 1], outputRange });

  return (
    <Animated.View
      {...hiddenFromScreenreadersProps}
      style={[styles.label, { paddingRight: spaceAtEnd, transform: [{ translateY }] }]}
    >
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
