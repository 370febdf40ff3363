/*
 * Makes an item's handle a slider in the browser, whose value is the item's position. A key press
 * becomes a number of steps for `place.move`, and the new position comes back through the props.
 * An effect then scrolls the handle into view.
 */
import { type KeyboardEvent, useEffect, useRef } from "react";
import { View, type ViewStyle } from "react-native";
import type { MoveControlProps } from "./moveControlProps";

/** Moves its item with the arrow keys. Screen readers read out the new place. */
export function MoveControl(props: MoveControlProps) {
  const { label, place, onPress, style, children } = props;
  const { position, count, columns, disabled, isLifted } = place;
  const view = useRef<View>(null);
  const hasMoved = useRef(false);

  // Waits for the new position, because only then does the element stand in its new place. The
  // flag limits the scrolling to the item that was moved by keys, as its neighbours change
  // position too.
  useEffect(() => {
    if (!hasMoved.current) return;
    hasMoved.current = false;
    const element = view.current as unknown as HTMLElement | null;
    element?.scrollIntoView({ block: "nearest" });
  }, [position]);

  const onKeyDown = (event: KeyboardEvent) => {
    // Up and down skip a whole line: with 3 columns, ArrowDown is 3 steps. Home and End go by the
    // full count, which is farther than the list reaches, so `place.move` must accept steps beyond
    // the ends.
    const steps: Partial<Record<string, number>> = {
      ArrowDown: columns,
      ArrowRight: 1,
      ArrowUp: -columns,
      ArrowLeft: -1,
      Home: -count,
      End: count,
    };
    const step = steps[event.key];
    if (step) {
      hasMoved.current = true;
      place.move(step);
    } else if (onPress && (event.key === "Enter" || event.key === " ")) onPress();
    else return;
    // Keeps arrows, Home, End and the space bar from scrolling the page as well. Keys without a
    // use here have returned before and keep their effect, such as Tab.
    event.preventDefault();
  };
  // The copy under the finger gets no role, focus or keys, or else the item would exist twice for
  // the keyboard.
  const control = isLifted
    ? {}
    : {
        role: "slider",
        tabIndex: 0,
        "aria-label": label,
        "aria-valuemin": 1,
        "aria-valuemax": count,
        "aria-valuenow": position,
        "aria-valuetext": `${position} / ${count}`,
        "aria-disabled": disabled || undefined,
        onKeyDown,
      };
  return (
    <View ref={view} {...(control as object)} style={[grip, style]}>
      {children}
    </View>
  );
}

/** A finger on it drags instead of scrolling. Moved by keys, it is scrolled clear of the page's edges. */
const grip = {
  touchAction: "none",
  cursor: "grab",
  scrollMarginTop: 160,
  scrollMarginBottom: 80,
} as unknown as ViewStyle;
