import { useEffect, useRef } from "react";
import { Dimensions, type LayoutChangeEvent, type View } from "react-native";
import { useSharedValue, withTiming } from "react-native-reanimated";
import { keyboard } from "#/platform/keyboard";
import { target } from "#/platform/target";

const MARGIN = 40;
const MOVE_MS = 100;

/** Lifts a box over the keyboard of iOS; elsewhere the window itself makes room. */
export function useKeyboardMargin() {
  const bottomMargin = useSharedValue(MARGIN);
  const distance = useRef<number>(undefined);

  useEffect(() => {
    if (target !== "ios") return;
    const moveTo = (margin: number) => bottomMargin.set(withTiming(margin, { duration: MOVE_MS }));
    return keyboard.subscribe({
      onDidShow: (height) => moveTo(Math.max(MARGIN, height + 80 - (distance.current ?? 0))),
      onDidHide: () => moveTo(MARGIN),
    });
  }, [bottomMargin]);

  /** How far the box lies from the bottom before anything moves it. */
  const measure = (event: LayoutChangeEvent) => {
    if (target !== "ios") return;
    const box = event.currentTarget as unknown as View;
    box.measureInWindow((_x, y, _width, height) => {
      if (distance.current === undefined)
        distance.current = Dimensions.get("window").height - (y + height);
    });
  };

  return { bottomMargin, measure };
}
