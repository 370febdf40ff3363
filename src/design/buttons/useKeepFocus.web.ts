import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";
import type { View } from "react-native";

const elementOf = (button: RefObject<View | null>) =>
  button.current as unknown as HTMLButtonElement | null;

/** Browsers take the focus from a button that is busy. It gets it back, unless it went elsewhere. */
export function useKeepFocus(button: RefObject<View | null>, isBusy: boolean): void {
  const wasTaken = useRef(false);
  useEffect(() => {
    const element = elementOf(button);
    if (!element) return;
    const onFocusOut = () => {
      wasTaken.current = element.disabled;
    };
    element.addEventListener("focusout", onFocusOut);
    return () => element.removeEventListener("focusout", onFocusOut);
  }, [button]);

  useLayoutEffect(() => {
    if (isBusy || !wasTaken.current) return;
    wasTaken.current = false;
    if (document.activeElement === document.body) elementOf(button)?.focus({ preventScroll: true });
  }, [button, isBusy]);
}
