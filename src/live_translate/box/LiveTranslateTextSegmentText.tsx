import { useEffect, useState } from "react";
import { Animated } from "react-native";
import { atomTypography } from "#/design/tokens/atomTypography";
import { isPhone } from "#/platform/target";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

const APPEARING_MS = 160;
const RISE = 3;

/** A part of a text that grows during a conversation. */
export interface LiveTranslateTextSegment {
  id: string;
  text: string;
  /** The segment is a verified phrase. */
  verified?: boolean;
  /** It has just been replaced by a verified phrase. */
  highlightedVerified?: boolean;
  boldWhenHighlightedVerified?: boolean;
  /** Id of its turn at the hub of the hands-free conversation. */
  backendTurnId?: string;
}

interface LiveTranslateTextSegmentTextProps {
  segment: LiveTranslateTextSegment;
  isFirst: boolean;
  /** Fades a new segment in. */
  animate: boolean;
}

export function LiveTranslateTextSegmentText(props: LiveTranslateTextSegmentTextProps) {
  const { segment, isFirst, animate } = props;
  const isMoving = !useAppSelector(selectAccessibilityReduceMotion) && animate;
  const [appearance] = useState(() => new Animated.Value(isMoving ? 0 : 1));
  useEffect(() => {
    appearance.setValue(isMoving ? 0 : 1);
    if (!isMoving) return undefined;
    const appearing = Animated.timing(appearance, {
      toValue: 1,
      duration: APPEARING_MS,
      useNativeDriver: isPhone,
      isInteraction: false,
    });
    appearing.start();
    return () => appearing.stop();
  }, [appearance, isMoving]);
  const translateY = appearance.interpolate({ inputRange: [0, 1], outputRange: [RISE, 0] });
  const isHeavy = segment.highlightedVerified && segment.boldWhenHighlightedVerified;
  return (
    <Animated.Text
      style={[
        { opacity: appearance, transform: [{ translateY }] },
        isHeavy && { fontWeight: atomTypography.weight.heavy800 },
      ]}
    >
      {isFirst ? segment.text : ` ${segment.text}`}
    </Animated.Text>
  );
}
