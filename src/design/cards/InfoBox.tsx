/*
 * Shows a note whose height and opacity are animated whenever `hide` changes. The inner box
 * reports its natural height, and the clipping frame around it is limited to that height times a
 * progress from 0 to 1. When the opening has finished, `isOpen` lifts the limit; as soon as `hide`
 * is set, the limit is back. The words for screen readers go through `Announced`, which gets none
 * while the box is hidden.
 */
import { useEffect, useState, type ReactNode } from "react";
import {
  Animated,
  Easing,
  StyleSheet,
  View,
  type LayoutChangeEvent,
  type StyleProp,
  type ViewStyle,
} from "react-native";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { Announced } from "#/design/announcements/Announced";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

export interface InfoBoxProps {
  text?: ReactNode;
  title?: string;
  /** Rose says what went wrong, and is read out at once. */
  backgroundColor?: "T10" | "R10";
  hide?: boolean;
  /** Keeps its height when hidden, so that the buttons below don't move. */
  keepsRoom?: boolean;
  /**
   * Takes the place of the text and the title in what is announced.
   */
  accessibilityLabel?: string;
  containerStyling?: StyleProp<ViewStyle>;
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
    keepsRoom = false,
    accessibilityLabel,
    containerStyling,
    onLayout,
  } = props;
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  // The natural height of the inner box. That box has `flexShrink: 0`, so it is measured in full
  // even while the frame is closed.
  const [height, setHeight] = useState(0);
  const [isOpen, setIsOpen] = useState(false);
  // The initialiser makes each animated value once; a new one on each render would lose the
  // progress.
  const [heightProgress] = useState(() => new Animated.Value(0));
  const [opacity] = useState(() => new Animated.Value(0));

  // A box that closes because its text is gone still shows that text while it fades.
  const [lastText, setLastText] = useState(text);
  // Setting state while rendering makes React render again at once with the same props, so the
  // comparison then fails and the loop ends. An empty text leaves the last one in place.
  if (text && text !== lastText) setLastText(text);

  useEffect(() => {
    // The native driver can't animate layout properties such as `maxHeight`, so it stays off. With
    // reduced motion the delay and duration are 0, and the box jumps to its end state.
    const run = (value: Animated.Value, delay: number, duration: number) =>
      Animated.timing(value, {
        toValue: hide ? 0 : 1,
        delay: reduceMotion ? 0 : delay,
        duration: reduceMotion ? 0 : duration,
        easing: Easing.linear,
        useNativeDriver: false,
      });
    const fade = run(opacity, 200, hide ? 100 : 250);
    // When opening, the height grows from 100 to 250 ms and the fade runs from 200 to 450 ms, so
    // the room is mostly there before the text appears. Hiding with `keepsRoom` leaves the height
    // progress alone: after an opening it stays at 1, and the frame keeps the measured height.
    const movement =
      hide && keepsRoom
        ? fade
        : Animated.parallel([run(heightProgress, 100, hide ? 100 : 150), fade]);
    // An animation that was stopped reports `finished` as false, so a change of `hide` halfway
    // doesn't set `isOpen` to an outdated value.
    movement.start(({ finished }) => finished && setIsOpen(!hide));
    return () => movement.stop();
  }, [hide, keepsRoom, reduceMotion, heightProgress, opacity]);

  // Once open it is free to grow with its text.
  const maxHeight = isOpen && !hide ? undefined : Animated.multiply(heightProgress, height);

  // Only a string can be announced. If the text is an element and the title is "Note", the word is
  // "Note".
  const words = accessibilityLabel ?? (typeof text === "string" ? text : title);

  return (
    <Animated.View
      style={[styles.frame, containerStyling, { opacity, maxHeight }]}
      onLayout={onLayout}
    >
      <Announced text={hide ? undefined : words} isUrgent={!hide && backgroundColor === "R10"}>
        <View
          aria-label={accessibilityLabel}
          aria-hidden={hide}
          importantForAccessibility={hide ? "no-hide-descendants" : "auto"}
          onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
          style={[styles.box, backgroundColor && { backgroundColor: backgrounds[backgroundColor] }]}
        >
          {title ? (
            <AppTextBoldSecondary {...heading} fontSizeMultiplier={1.1} style={styles.title}>
              {title}
            </AppTextBoldSecondary>
          ) : null}
          <AppTextSecondary style={!title && styles.plain}>{text || lastText}</AppTextSecondary>
        </View>
      </Announced>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: "hidden" },
  box: { padding: 16, borderRadius: 8, flexShrink: 0 },
  title: { marginBottom: 4 },
  plain: { textAlign: "center" },
});
