/*
 * Shows a box with a title, content and up to two buttons over a dark layer, and fades both in and
 * out. A press on a button or the dark layer goes through `close`, which starts the fade, runs the
 * button's action at once and calls `onClose` when the fade is over. The parent can also start the
 * fade with `triggerCloseAnimation`, which calls nothing. The box never removes itself: the parent
 * has to unmount it.
 */
import { useEffect, useRef, useState, type ReactNode } from "react";
import { Pressable, ScrollView, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { isWebBuild } from "#/platform/target";
import { AppTextHeaderBold } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { theme } from "#/design/tokens/theme";
import { useAppText } from "#/texts/appText";
import { useInert } from "./inert";
import { PopupButton } from "./PopupButton";
import { useBackPress } from "./useBackPress";
import { useFocusInside } from "./useFocusInside";
import { useKeyboardMargin } from "./useKeyboardMargin";

/**
 * Also the delay between a press and `onClose`, so the two can't drift apart.
 */
export const CLOSE_POPUP_ANIMATION_TIME = 150;
const OPEN_ANIMATION_TIME = 250;

interface CenteredModalProps {
  /**
   * Scrolls together with the title, while the buttons stay in place below.
   */
  children: ReactNode;
  title?: string;
  padding?: boolean;
  closeButton?: boolean;
  acceptButton?: boolean;
  acceptButtonText?: string;
  acceptButtonTextColor?: string;
  onAccept?: () => void;
  /**
   * Called for the cancel button only. A press on the dark layer leads to `onClose` alone.
   */
  onCancel?: () => void;
  onClose?: () => void;
  /** Called for the back key, unless the box is already closing. */
  onBack?: () => void;
  /** False if it replaces another popup. */
  fadesIn?: boolean;
  /** Fades it out without calling anything. */
  triggerCloseAnimation?: boolean;
}

export function CenteredModal({
  children,
  title,
  padding = true,
  closeButton,
  acceptButton,
  acceptButtonText,
  acceptButtonTextColor,
  onAccept,
  onCancel,
  onClose,
  onBack,
  fadesIn = true,
  triggerCloseAnimation = false,
}: CenteredModalProps) {
  const cancelText = useAppText("cancel");
  const okText = useAppText("ok");
  // Holds the white box, not the dark layer around it that uses `styles.layer`.
  const layer = useRef<View>(null);
  // Set by the first press that closes and never reset, so a box closed by a press can't be opened
  // again without a new mount.
  const fading = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Turns true 250 ms after mounting, even with `fadesIn` false. Until then the box ignores
  // touches and `close` does nothing.
  const [isOpen, setOpen] = useState(false);
  const [isPressClosing, setPressClosing] = useState(false);
  const isClosing = isPressClosing || triggerCloseAnimation;
  // Starting at 1 makes the opening animation run from 1 to 1, so a box that replaces another
  // doesn't flicker.
  const opacity = useSharedValue(fadesIn ? 0 : 1);
  const { bottomMargin, measure } = useKeyboardMargin();

  // Runs on mounting too, which starts the fade in. A close during that fade turns it round from
  // the opacity reached so far.
  useEffect(() => {
    const duration = isClosing ? CLOSE_POPUP_ANIMATION_TIME : OPEN_ANIMATION_TIME;
    opacity.set(withTiming(isClosing ? 0 : 1, { duration }));
  }, [isClosing, opacity]);
  useEffect(() => {
    const opening = setTimeout(() => setOpen(true), OPEN_ANIMATION_TIME);
    return () => {
      clearTimeout(opening);
      // If the action of a button makes the parent remove the box at once, `onClose` is no longer
      // called.
      clearTimeout(fading.current);
    };
  }, []);

  /** Only the first press counts. Presses while the box fades in were meant for the screen below. */
  const close = (action?: () => void) => {
    if (!isOpen || fading.current !== undefined || triggerCloseAnimation) return;
    setPressClosing(true);
    // Accepting at 0 ms calls `onAccept` at 0 ms and `onClose` at 150 ms. The timer is set before
    // the action runs, so an action that throws doesn't keep the box from closing.
    fading.current = setTimeout(() => onClose?.(), CLOSE_POPUP_ANIMATION_TIME);
    action?.();
  };

  // The back key doesn't close the box by itself: the parent decides in `onBack`. True is returned
  // even while closing.
  useBackPress(() => {
    if (!isClosing) onBack?.();
    return true;
  });
  useFocusInside(layer);
  useInert(layer, isClosing);

  const faded = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  const lifted = useAnimatedStyle(() => ({ marginBottom: bottomMargin.get() }));
  const hasButtons = closeButton || acceptButton;

  return (
    <Animated.View style={[styles.layer, isClosing && styles.untouchable, faded]}>
      <Pressable
        style={StyleSheet.absoluteFill}
        tabIndex={-1}
        onPress={() => close()}
        {...hiddenFromScreenreadersProps}
      />
      <Animated.View style={[styles.place, lifted]}>
        <View
          ref={layer}
          role="dialog"
          aria-modal
          accessibilityViewIsModal
          tabIndex={-1}
          onLayout={measure}
          style={[styles.box, !isOpen && styles.untouchable]}
        >
          <ScrollView
            style={styles.scroll}
            contentContainerStyle={padding && styles.padding}
            keyboardShouldPersistTaps="handled"
          >
            {title ? (
              <AppTextHeaderBold
                role="heading"
                numberOfLines={undefined}
                adjustsFontSizeToFit={false}
                style={styles.title}
              >
                {title}
              </AppTextHeaderBold>
            ) : null}
            {children}
          </ScrollView>
          {hasButtons ? (
            <View style={styles.buttons}>
              {closeButton ? (
                <PopupButton
                  text={cancelText}
                  hasNeighbour={acceptButton}
                  onPress={() => close(onCancel)}
                />
              ) : null}
              {acceptButton ? (
                <PopupButton
                  text={acceptButtonText ?? okText}
                  color={acceptButtonTextColor}
                  onPress={() => close(onAccept)}
                />
              ) : null}
            </View>
          ) : null}
        </View>
      </Animated.View>
    </Animated.View>
  );
}

/**
 * `place` lets touches beside the box through to the dark layer, which closes it. `place`, `box`
 * and `scroll` must all be able to shrink: only then does long content scroll, with the buttons
 * still in view, when the keyboard's margin takes height away. The cast in `maxHeight` is there
 * because React Native's types don't know `vh`.
 */
const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    zIndex: 200,
    alignItems: "center",
    justifyContent: "center",
    paddingHorizontal: 10,
    backgroundColor: theme.transparentColors.blackTransparentDark,
  },
  untouchable: { pointerEvents: "none" },
  place: {
    zIndex: 201,
    flexShrink: 1,
    maxWidth: "100%",
    marginTop: 40,
    maxHeight: isWebBuild ? ("80vh" as "80%") : undefined,
    pointerEvents: "box-none",
  },
  box: {
    flexShrink: 1,
    maxWidth: 560,
    overflow: "hidden",
    borderRadius: 4,
    backgroundColor: atomColors.N10White,
    boxShadow: `2px 2px 3.84px ${atomColors.N100Black}40`,
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  padding: { padding: 20 },
  title: { marginBottom: 16 },
  buttons: {
    flexDirection: "row",
    borderTopWidth: 1,
    borderColor: atomColors.N30Platinum,
  },
});
