/*
 * Dims what lies behind a sheet and catches presses there. The darkness follows the sheet's
 * position, and the sheet hands in through the context what a press does.
 */
import type { BottomSheetBackdropProps } from "@gorhom/bottom-sheet";
import { createContext, useContext } from "react";
import { Pressable, StyleSheet } from "react-native";
import Animated, { interpolate, useAnimatedStyle } from "react-native-reanimated";
import { isWebBuild } from "#/platform/target";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { useAppText } from "#/texts/appText";

/** What a press beside the sheet does; none when it can't be closed that way. */
export const SheetCancelContext = createContext<(() => void) | undefined>(undefined);

export function SheetBackdrop({ animatedIndex }: BottomSheetBackdropProps) {
  const cancel = useContext(SheetCancelContext);
  const label = useAppText("accessibility_close");
  // Goes from clear at -1 (closed) to full at 0, the lowest resting height: halfway in, at -0.5,
  // it is 0.5. Clamping keeps it at 1 for higher snap points.
  const dimmed = useAnimatedStyle(() => ({
    opacity: interpolate(animatedIndex.get(), [-1, 0], [0, 1], "clamp"),
  }));

  // The press area is there even without a cancel function, so that presses still stop here. It
  // then has no button role or label.
  return (
    <Animated.View style={[isWebBuild ? styles.page : StyleSheet.absoluteFill, styles.dim, dimmed]}>
      {/* Presses never reach the screen below. */}
      <Pressable
        onPress={cancel}
        tabIndex={-1}
        style={[StyleSheet.absoluteFill, styles.pressArea]}
        {...(cancel
          ? ({ role: "button", "aria-label": label } as const)
          : hiddenFromScreenreadersProps)}
      />
    </Animated.View>
  );
}

/**
 * `fixed` covers the whole browser window; the cast is needed because the style types don't know
 * it.
 */
const styles = StyleSheet.create({
  page: { position: "fixed" as "absolute", top: 0, right: 0, bottom: 0, left: 0 },
  dim: { backgroundColor: `${atomColors.N100Black}80` },
  pressArea: { cursor: "auto" },
});
