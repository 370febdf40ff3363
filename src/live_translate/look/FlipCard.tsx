import { useEffect, useRef, useState, type ReactNode } from "react";
import { Animated, StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { useInert } from "#/design/overlays/inert";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { isPhone } from "#/platform/target";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

const DURATION_MS = 400;

interface FlipCardProps {
  frontSide: ReactNode;
  backSide: ReactNode;
  isFlipped: boolean;
  containerStyle?: StyleProp<ViewStyle>;
}

/** A card that flips about its vertical axis. The hidden side can be neither focused nor pressed. */
export function FlipCard({ frontSide, backSide, isFlipped, containerStyle }: FlipCardProps) {
  const [turned] = useState(() => new Animated.Value(isFlipped ? 1 : 0));
  const duration = useAppSelector(selectAccessibilityReduceMotion) ? 0 : DURATION_MS;
  useEffect(() => {
    const move = { toValue: isFlipped ? 1 : 0, duration, useNativeDriver: isPhone };
    Animated.timing(turned, move).start();
  }, [turned, isFlipped, duration]);

  return (
    <View style={[styles.container, containerStyle]}>
      <Side turned={turned} from="0deg" to="180deg" isHidden={isFlipped}>
        {frontSide}
      </Side>
      <Side turned={turned} from="180deg" to="360deg" isHidden={!isFlipped}>
        {backSide}
      </Side>
    </View>
  );
}

interface SideProps {
  turned: Animated.Value;
  from: string;
  to: string;
  isHidden: boolean;
  children: ReactNode;
}

function Side({ turned, from, to, isHidden, children }: SideProps) {
  const view = useRef<View>(null);
  useInert(view, isHidden);
  const rotateY = turned.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return (
    <Animated.View
      ref={view}
      {...(isHidden && hiddenFromScreenreadersProps)}
      style={[styles.side, { zIndex: isHidden ? 0 : 1, transform: [{ rotateY }] }]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1 },
  side: {
    ...StyleSheet.absoluteFill,
    borderRadius: 10,
    backfaceVisibility: "hidden",
  },
});
