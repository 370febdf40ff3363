/*
 * Connects the messages in the store with `SnackbarTurns`, which decides when each is shown. New
 * messages go in through `add`, the taken ones are removed from the store by a dispatch, and each
 * turn comes back as local state. The phase of that turn drives the fade.
 */
import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { removeSnackbarMessage, selectSnackbarMessages } from "#/state/snackbarSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { Announced } from "#/design/announcements/Announced";
import { useShownTabBarHeight } from "#/design/tabbar/shownTabBar";
import { AppTextPrimary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { useKeyboardCover } from "./useKeyboardCover";
import { FADE_IN_MS, FADE_OUT_MS, SnackbarTurns, type SnackbarTurn } from "./SnackbarTurns";

/** Short notices near the bottom of the screen, one at a time. */
export function Snackbar() {
  const messages = useAppSelector(selectSnackbarMessages);
  const dispatch = useAppDispatch();
  const { width } = useMediaQueries();
  const tabBarHeight = useShownTabBarHeight();
  const insets = useSafeAreaInsets();
  const keyboardCover = useKeyboardCover();
  const [{ phase, current }, setTurn] = useState<SnackbarTurn>({ phase: "idle" });
  // Created once in a state initializer, since a new instance per render would lose its queue and
  // timer.
  const [turns] = useState(
    () => new SnackbarTurns(setTurn, (id) => dispatch(removeSnackbarMessage(id))),
  );
  const visibility = useSharedValue(0);

  // Taking a message changes the store, so this runs again with the shorter list, from which
  // `turns` learns which ids it can forget.
  useEffect(() => turns.add(messages), [turns, messages]);
  // Clears the pending timer, which would otherwise go on setting state after the unmount.
  useEffect(() => () => turns.stop(), [turns]);

  // The other phases need no step: the value rests at 1 while shown and at 0 while idle.
  useEffect(() => {
    if (phase === "fadingIn") visibility.set(withTiming(1, { duration: FADE_IN_MS }));
    if (phase === "fadingOut") visibility.set(withTiming(0, { duration: FADE_OUT_MS }));
  }, [phase, visibility]);

  const text = current?.message;
  const look = useAnimatedStyle(() => ({
    opacity: visibility.get(),
    transform: [{ scale: 0.8 + 0.2 * visibility.get() }],
  }));
  // `??` lets an offset of 0 count, while `||` passes over a tab bar height of 0 to the inset.
  // With no tab bar, an inset of 34 and no keyboard, `bottom` is 42; a keyboard covering 300 makes
  // it 308.
  const usual = current?.bottomOffset ?? (tabBarHeight || insets.bottom);
  const bottom = Math.max(usual, keyboardCover) + 8;

  return (
    <Announced text={text} style={[styles.place, { bottom }]}>
      {text ? (
        <Animated.View style={[styles.box, { minWidth: Math.min(500, width - 24) }, look]}>
          <AppTextPrimary>{text}</AppTextPrimary>
        </Animated.View>
      ) : null}
    </Announced>
  );
}

/**
 * `place` spans the full width, so it must let presses through to what lies beneath.
 */
const styles = StyleSheet.create({
  place: {
    position: "absolute",
    left: 0,
    right: 0,
    alignItems: "center",
    pointerEvents: "none",
  },
  box: {
    maxWidth: 640,
    marginHorizontal: 8,
    paddingHorizontal: 20,
    paddingVertical: 15,
    borderRadius: 8,
    backgroundColor: atomColors.N80Jet,
  },
});
