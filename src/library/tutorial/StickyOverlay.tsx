/*
 * Draws a white panel over the top or bottom edge of its parent, with a text, an optional button
 * and an optional toggle that folds it down to the text. The panel lies outside the normal layout,
 * so a minimizable one also renders an empty view of the same height, which reserves room for it.
 * Folding changes the measured height, and the reserved room follows.
 */
import { useEffect, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import Animated, {
  FadeIn,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from "react-native-reanimated";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { FilledChevronDown } from "#/design/buttons/FilledChevronDown";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { colorThemes } from "#/design/themes/colorThemes";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { designSystemSizes, MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";

interface StickyOverlayProps {
  /**
   * Also serves as the name of the style property that is set to 0, so it must remain a valid edge
   * name.
   */
  placement: "top" | "bottom";
  text: string;
  buttonText: string;
  show: boolean;
  /**
   * Besides the toggle, this brings the reserved room. Without it the panel simply covers what
   * lies beneath.
   */
  minimizable?: boolean;
  /**
   * Without it there is no button, and buttonText isn't shown.
   */
  onButtonClicked?: () => void;
}

const TURN_MS = 200;
const FADE_MS = 300;
const { button } = colorThemes.playlist;

/** A panel at an edge of the screen, which can be minimized. */
export function StickyOverlay(props: StickyOverlayProps) {
  // Hiding unmounts the panel and its state with it, so it is unfolded again when it next appears.
  return props.show ? <Panel {...props} /> : null;
}

function Panel({ placement, text, buttonText, minimizable, onButtonClicked }: StickyOverlayProps) {
  const [isMinimized, setIsMinimized] = useState(false);
  // Stays 0 until the first layout, then follows each change of the panel's height.
  const [height, setHeight] = useState(0);
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const turn = useSharedValue(0);
  // The chevron turns from 0 to 180 degrees when the panel is folded, and back again. With reduced
  // motion the duration is 0, so it jumps.
  useEffect(() => {
    turn.set(withTiming(isMinimized ? 180 : 0, { duration: reduceMotion ? 0 : TURN_MS }));
  }, [isMinimized, reduceMotion, turn]);
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${turn.get()}deg` }] }));
  const Text = isMinimized ? AppTextBoldSecondary : AppTextSecondary;
  return (
    <>
      {minimizable ? <View style={{ height }} /> : null}
      <View
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        style={[styles.panel, { [placement]: 0 }, isMinimized && styles.minimized]}
      >
        <View style={styles.line}>
          <Text fontSizeMultiplier={17 / 15} style={styles.text}>
            {text}
          </Text>
          {minimizable ? (
            <Pressable
              role="button"
              aria-label={text}
              aria-expanded={!isMinimized}
              onPress={() => setIsMinimized(!isMinimized)}
              style={styles.toggle}
            >
              <Animated.View style={turned}>
                <FilledChevronDown
                  size={30}
                  backgroundColor={button.callToAction.primary.backgroundColor}
                  foregroundColor={atomColors.N10White}
                />
              </Animated.View>
            </Pressable>
          ) : null}
        </View>
        {!isMinimized && onButtonClicked ? (
          <Animated.View entering={reduceMotion ? undefined : FadeIn.duration(FADE_MS)}>
            <CallToActionButton text={buttonText} colorTheme={button} onPress={onButtonClicked} />
          </Animated.View>
        ) : null}
      </View>
    </>
  );
}

/**
 * The text is padded on both sides by the toggle's width. It thus stays centered and never runs
 * under the toggle.
 */
const styles = StyleSheet.create({
  panel: {
    position: "absolute",
    left: 0,
    right: 0,
    gap: 12,
    padding: designSystemSizes.layout.gutter,
    paddingBottom: 50,
    backgroundColor: atomColors.N10White,
    ...atomShadows.sixteen,
  },
  minimized: { paddingBottom: 30 },
  line: { minHeight: MIN_PRESSABLE_SIZE, justifyContent: "center" },
  text: { textAlign: "center", paddingHorizontal: MIN_PRESSABLE_SIZE },
  toggle: {
    position: "absolute",
    top: 0,
    right: 0,
    width: MIN_PRESSABLE_SIZE,
    height: MIN_PRESSABLE_SIZE,
    alignItems: "center",
    justifyContent: "center",
  },
});
