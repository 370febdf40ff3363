/*
 * Shows a card over a dimmed layer and fades both in and out together. It takes the same kind of
 * handle as a sheet: `close` starts the fade and a timer, and `onClose` follows when the timer
 * ends. The owner then has to unmount the card, since it doesn't remove itself. A press beside the
 * card does nothing.
 */
import { useEffect, useImperativeHandle, useRef, type ReactNode, type Ref } from "react";
import {
  ScrollView,
  StyleSheet,
  View,
  type DimensionValue,
  type StyleProp,
  type ViewStyle,
} from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useFocusInside } from "#/design/overlays/useFocusInside";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import type { SnapPoints } from "./BottomSheet";
import type { SheetHandle } from "./SheetHandle";

const FADE_IN_MS = 250;
/**
 * Also the delay before `onClose`, so the card isn't taken away in the middle of the fade.
 */
const FADE_OUT_MS = 150;

interface SmallModalProps {
  children: ReactNode;
  onClose?: () => void;
  modalRef?: Ref<SheetHandle>;
  /** The first entry is the least height of the card. */
  snapPoints?: SnapPoints;
  contentContainerStyle?: StyleProp<ViewStyle>;
  /** The children scroll by themselves. */
  contentIsScrollable?: boolean;
}

/** What a sheet is on large screens: a card in the middle. */
export function SmallModal({
  children,
  onClose,
  modalRef,
  snapPoints,
  contentContainerStyle,
  contentIsScrollable,
}: SmallModalProps) {
  const layer = useRef<View>(null);
  // Also tells that a close has begun: it is never reset, so a card closes once per mount.
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const opacity = useSharedValue(0);

  useEffect(() => {
    opacity.set(withTiming(1, { duration: FADE_IN_MS }));
    // If the owner unmounts the card during the fade, `onClose` isn't called any more.
    return () => clearTimeout(closing.current);
  }, [opacity]);

  const close = () => {
    // A second call during or after the fade would otherwise start another timer and call
    // `onClose` twice.
    if (closing.current !== undefined) return;
    opacity.set(withTiming(0, { duration: FADE_OUT_MS }));
    closing.current = setTimeout(() => onClose?.(), FADE_OUT_MS);
  };

  // Without a dependency list the handle is renewed on each render and so knows the current
  // `onClose`.
  useImperativeHandle(modalRef, () => ({ close }));
  useFocusInside(layer);
  // Listens only if there is an `onClose`: without one nobody would hear of the close, and an
  // invisible card would stay in place.
  useBackPress(() => {
    close();
    return true;
  }, onClose !== undefined);

  const faded = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  // The opacity lies on the outer layer, so background and card fade as one.
  // `contentContainerStyle` comes last and can override the card's own style and its least height.
  return (
    <Animated.View style={[styles.layer, faded]}>
      <AppKeyboardAvoidingView keyboardVerticalOffset={0}>
        <View style={styles.place}>
          <View
            ref={layer}
            role="dialog"
            aria-modal
            accessibilityViewIsModal
            tabIndex={-1}
            style={[
              styles.card,
              { minHeight: snapPoints?.[0] as DimensionValue | undefined },
              contentContainerStyle,
            ]}
          >
            {contentIsScrollable ? (
              children
            ) : (
              <ScrollView
                style={styles.scroll}
                contentContainerStyle={styles.content}
                keyboardShouldPersistTaps="handled"
              >
                {children}
              </ScrollView>
            )}
          </View>
        </View>
      </AppKeyboardAvoidingView>
    </Animated.View>
  );
}

/**
 * The scroll area doesn't grow, so a short text gives a low card. It can shrink, so once the card
 * reaches its greatest height the content scrolls inside.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, backgroundColor: `${atomColors.N100Black}33` },
  place: { flex: 1, alignItems: "center", justifyContent: "center", padding: 24 },
  card: {
    width: "100%",
    maxWidth: 480,
    maxHeight: "100%",
    paddingBottom: 24,
    borderRadius: 12,
    backgroundColor: atomColors.N10White,
    ...atomShadows.eight,
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { flexGrow: 1 },
});
