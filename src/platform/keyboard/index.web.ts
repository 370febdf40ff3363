import type { Keyboard, KeyboardListener } from "./types";

/** Less than any on-screen keyboard, more than the bars that browsers show and hide. */
const LEAST_HEIGHT = 120;

const listeners = new Set<KeyboardListener>();
let height = 0;

/** A keyboard on the screen takes its place from the visible part of the page, while a field has the focus. */
function measure(): void {
  const view = window.visualViewport;
  if (!view) return;
  const covered = Math.round(window.innerHeight - view.height * view.scale);
  const before = height;
  height = covered >= LEAST_HEIGHT && takesText(document.activeElement) ? covered : 0;
  if (height === before) return;
  for (const listener of listeners) {
    if (height > 0) listener.onDidShow?.(height);
    else listener.onDidHide?.();
  }
}

function takesText(element: Element | null): element is HTMLElement {
  return element instanceof HTMLElement && element.matches("input, textarea, [contenteditable]");
}

window.visualViewport?.addEventListener("resize", measure);

function dismiss(): void {
  const focused = document.activeElement;
  if (takesText(focused)) focused.blur();
}

export const keyboard = {
  isVisible: () => height > 0,
  subscribe: (listener) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
  dismiss,
  // React Native's web layer takes any scrolling for a drag, also that of a list which typing makes shorter.
  dismissedByDrag: { onTouchMove: dismiss },
  offerLanguage: (_locale, _input) => {},
} satisfies Keyboard;
