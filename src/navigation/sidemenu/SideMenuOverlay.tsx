/*
 * Lays `children` over a dimmed backdrop and handles the gestures around them. The drag writes
 * `progress` of the given `menu` and the backdrop reads it; on release, `openMenu` or `closeMenu`
 * is called outside the UI thread.
 */
import { useRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useFocusInside } from "#/design/overlays/useFocusInside";
import { atomColors } from "#/design/tokens/atomColors";
import type { SideMenu } from "./useSideMenu";

interface SideMenuOverlayProps {
  menu: SideMenu;
  /**
   * Has to match the width at which `children` draw the panel, since it scales the drag and sets
   * where the tap area begins.
   */
  panelWidth: number;
  children: ReactNode;
}

/** The ground on which the open menu lies. It follows the finger; a tap beside the panel closes it. */
export function SideMenuOverlay({ menu, panelWidth, children }: SideMenuOverlayProps) {
  const { progress, openMenu, closeMenu } = menu;
  const layer = useRef<View>(null);
  useFocusInside(layer);
  useBackPress(() => {
    closeMenu();
    return true;
  });

  const dragStart = useSharedValue(0);
  // Takes over after 8 sideways and gives up after 16 up or down, which leaves vertical movement
  // to scrolling content.
  const drag = Gesture.Pan()
    .activeOffsetX([-8, 8])
    .failOffsetY([-16, 16])
    .onStart(() => {
      dragStart.set(progress.get());
    })
    .onUpdate(({ translationX }) => {
      // With a panel of 300, a drag of 150 to the right from 0.75 gives 1.25, which the next line
      // limits to 1.
      const moved = dragStart.get() + translationX / panelWidth;
      progress.set(Math.min(1, Math.max(0, moved)));
    })
    .onEnd(({ velocityX }) => {
      const isFlungAway = velocityX < -panelWidth;
      // A release at exactly 0.5 without a fling opens the menu.
      scheduleOnRN(progress.get() < 0.5 || isFlungAway ? closeMenu : openMenu);
    });
  const tapBeside = Gesture.Tap()
    .maxDistance(8)
    .onEnd((_event, isTap) => {
      if (isTap) scheduleOnRN(closeMenu);
    });

  const dim = useAnimatedStyle(() => ({ opacity: 0.16 * progress.get() }));

  return (
    <GestureDetector gesture={drag}>
      <View ref={layer} role="dialog" aria-modal tabIndex={-1} style={styles.overlay}>
        <Animated.View style={[styles.backdrop, dim]} />
        <GestureDetector gesture={tapBeside}>
          <View testID="beside-side-menu" style={[styles.beside, { left: panelWidth }]} />
        </GestureDetector>
        {children}
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, zIndex: 10, overflow: "hidden" },
  backdrop: {
    ...StyleSheet.absoluteFill,
    pointerEvents: "none",
    backgroundColor: atomColors.N100Black,
  },
  beside: { position: "absolute", top: 0, right: 0, bottom: 0 },
});
