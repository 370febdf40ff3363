/*
 * Lays a button over each end of a strip that can still scroll that way while the mouse is over
 * it. An effect listens to the strip and its parent and keeps in state which arrows to show. A
 * press scrolls the strip, and the scroll events this causes bring the arrows up to date.
 */
import ChevronLeft from "lucide-react-native/icons/chevron-left";
import ChevronRight from "lucide-react-native/icons/chevron-right";
import { useEffect, useState } from "react";
import { Pressable, StyleSheet } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import type { StripArrowsProps } from "./StripArrowsProps";

const SIZE = 40;
/**
 * Keeps the arrows out of the tab order. They are hidden from screen readers, so focus would land
 * on something that isn't read out.
 */
const unfocusable = { tabIndex: -1 } as const;

/** Arrows to scroll a strip with the mouse, which can't drag it. Shown on hover. The keyboard scrolls by focusing cards. */
export function StripArrows({ strip }: StripArrowsProps) {
  const [shown, setShown] = useState({ left: false, right: false });
  useEffect(() => {
    const scroller = strip.current?.getScrollableNode() as HTMLElement | undefined;
    // The arrows lie beside the scroller in this parent, so moving the mouse onto one doesn't
    // count as leaving.
    const frame = scroller?.parentElement;
    if (!scroller || !frame) return undefined;
    let isMouseOver = false;
    const look = () => {
      const { scrollLeft, clientWidth, scrollWidth } = scroller;
      // One pixel of play, since browsers may give fractions for scrollLeft but round the widths.
      // With 400 of 1000 pixels visible the right arrow goes at 599, not only at 600.
      const left = isMouseOver && scrollLeft > 1;
      const right = isMouseOver && scrollLeft + clientWidth < scrollWidth - 1;
      // Scroll events come in quick succession; giving back the same object spares a render when
      // nothing has changed.
      setShown((before) =>
        before.left === left && before.right === right ? before : { left, right },
      );
    };
    // Fingers and pens enter too, but only a mouse brings up the arrows.
    const enter = ({ pointerType }: PointerEvent) => {
      isMouseOver = pointerType === "mouse";
      look();
    };
    const leave = () => {
      isMouseOver = false;
      look();
    };
    frame.addEventListener("pointerenter", enter);
    frame.addEventListener("pointerleave", leave);
    scroller.addEventListener("scroll", look, { passive: true });
    return () => {
      frame.removeEventListener("pointerenter", enter);
      frame.removeEventListener("pointerleave", leave);
      scroller.removeEventListener("scroll", look);
    };
  }, [strip]);

  const move = (direction: 1 | -1) => {
    const scroller = strip.current?.getScrollableNode() as HTMLElement | undefined;
    // Three quarters of the visible width, 300 of 400 pixels, so that some of the cards just seen
    // stay in view.
    scroller?.scrollBy({ left: direction * scroller.clientWidth * 0.75, behavior: "smooth" });
  };
  return (
    <>
      {shown.left ? (
        <Pressable
          {...hiddenFromScreenreadersProps}
          {...unfocusable}
          onPress={() => move(-1)}
          style={[styles.arrow, { left: 6 }]}
        >
          <ChevronLeft width={22} height={22} color={atomColors.N80Jet} />
        </Pressable>
      ) : null}
      {shown.right ? (
        <Pressable
          {...hiddenFromScreenreadersProps}
          {...unfocusable}
          onPress={() => move(1)}
          style={[styles.arrow, { right: 6 }]}
        >
          <ChevronRight width={22} height={22} color={atomColors.N80Jet} />
        </Pressable>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  arrow: {
    ...atomShadows.four,
    position: "absolute",
    top: "50%",
    marginTop: -SIZE / 2,
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: atomColors.N10White,
  },
});
