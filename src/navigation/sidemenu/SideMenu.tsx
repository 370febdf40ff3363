/*
 * Shows the menu as a modal layer: a dimmed backdrop, an area beside the panel that takes taps,
 * and the panel itself. One shared `progress` value ties them together: the drag writes it, and
 * the dimming and the panel read it. The gesture callbacks run on the UI thread, so calls that
 * change React state go through `scheduleOnRN`. A finished drag settles through `endDrag`, while
 * the other ways to close call `closeMenu`.
 */
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import { Gesture, GestureDetector } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle, useSharedValue } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { scheduleOnRN } from "react-native-worklets";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useFocusInside } from "#/design/overlays/useFocusInside";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { DashboardSideMenu } from "./DashboardSideMenu";
import { useMenuProgress } from "./useMenuProgress";
import type { SideMenuState } from "./useSideMenu";
import { useSideMenuItems, type MenuTarget } from "./useSideMenuItems";

export interface SideMenuProps {
  menu: SideMenuState;
  navigateFromMenu: (route: MenuTarget) => void;
}

/** The side menu and the backdrop. It can be dragged, and a tap beside the panel closes it. */
export function SideMenu({ menu, navigateFromMenu }: SideMenuProps) {
  const { closeMenu } = menu;
  const { progress, endDrag } = useMenuProgress(menu);
  const { width } = useMediaQueries();
  const { top } = useSafeAreaInsets();
  // A width of 400 gives 340. From about 494 on, the limit of 420 applies.
  const panelWidth = Math.min(0.85 * width, 420);
  const items = useSideMenuItems(navigateFromMenu, closeMenu);
  const closeLabel = useAppText("accessibility_close");
  // The label of the button that opens the menu.
  const label = useAppText("accessibility_settings");

  const layer = useRef<View>(null);
  useFocusInside(layer);
  useBackPress(() => {
    closeMenu();
    return true;
  });

  // The progress when the drag began. `translationX` counts from that moment, so adding it to the
  // changing `progress` would count the same movement repeatedly.
  const dragStart = useSharedValue(0);
  const drag = Gesture.Pan()
    .activeOffsetX([-8, 8])
    .failOffsetY([-16, 16])
    .onStart(() => {
      dragStart.set(progress.get());
    })
    .onUpdate(({ translationX }) => {
      // On a panel of 340, dragging the open menu 85 to the left gives 1 - 0.25 = 0.75.
      const moved = dragStart.get() + translationX / panelWidth;
      progress.set(Math.min(1, Math.max(0, moved)));
    })
    .onEnd(({ velocityX }) => {
      // A leftward fling faster than one panel width per second closes the menu even when more
      // than half of it is still open.
      const isFlungAway = velocityX < -panelWidth;
      scheduleOnRN(endDrag, progress.get() < 0.5 || isFlungAway ? 0 : 1);
    });
  const tapBeside = Gesture.Tap()
    .maxDistance(8)
    .onEnd((_event, isTap) => {
      // `isTap` is false if the gesture failed, for example because the finger moved more than 8.
      if (isTap) scheduleOnRN(closeMenu);
    });

  const dim = useAnimatedStyle(() => ({ opacity: 0.16 * progress.get() }));

  return (
    <GestureDetector gesture={drag}>
      <View
        ref={layer}
        role="dialog"
        aria-label={label}
        aria-modal
        accessibilityViewIsModal
        tabIndex={-1}
        style={styles.overlay}
      >
        <Animated.View style={[styles.backdrop, dim]} />
        <GestureDetector gesture={tapBeside}>
          <View testID="beside-side-menu" style={[styles.beside, { left: panelWidth }]} />
        </GestureDetector>
        <DashboardSideMenu
          items={items}
          onProfilePress={() => navigateFromMenu(Routes.Profile)}
          onClose={closeMenu}
          closeAccessibilityLabel={closeLabel}
          panelWidth={panelWidth}
          progress={progress}
          safeAreaTopInset={top}
        />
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
