import { useEffect, useLayoutEffect, type RefObject } from "react";
import type { View } from "react-native";

type ViewRef = RefObject<View | null>;
const elementOf = (view: ViewRef) => view.current as unknown as HTMLElement | null;

/** Takes a view out of reach for pointer, keyboard and screen reader. */
export function useInert(view: ViewRef, isInert: boolean): void {
  useLayoutEffect(() => {
    const element = elementOf(view);
    if (element) element.inert = isInert;
  }, [view, isInert]);
}

/** Does the same with everything that the view covers, until it goes. */
export function useInertSiblings(view: ViewRef, enabled: boolean): void {
  useEffect(() => {
    const element = elementOf(view);
    if (!enabled || !element?.parentElement) return;
    const focused = document.activeElement;
    const blocked = [...element.parentElement.children].filter(
      (sibling): sibling is HTMLElement =>
        sibling !== element && sibling instanceof HTMLElement && !sibling.inert,
    );
    for (const sibling of blocked) sibling.inert = true;
    return () => {
      for (const sibling of blocked) sibling.inert = false;
      const isLost = document.activeElement === document.body;
      if (isLost && focused instanceof HTMLElement) focused.focus({ preventScroll: true });
    };
  }, [view, enabled]);
}
