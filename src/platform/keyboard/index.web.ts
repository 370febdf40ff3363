import { Watched } from "../Watched";
import type { Keyboard } from "./types";

/** Less than any on-screen keyboard, more than the bars that browsers show and hide. */
const LEAST_HEIGHT = 120;

/** 0 while it is hidden. */
const height = new Watched(0);

/** A keyboard on the screen takes its place from the visible part of the page, while a field has the focus. */
function measure(): void {
  const view = window.visualViewport;
  if (!view) return;
  const covered = Math.round(window.innerHeight - view.height * view.scale);
  height.set(covered >= LEAST_HEIGHT && takesText(document.activeElement) ? covered : 0);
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
  isVisible: () => height.get() > 0,
  subscribe: ({ onDidShow, onDidHide }) =>
    height.subscribe(() => (height.get() > 0 ? onDidShow?.(height.get()) : onDidHide?.())),
  dismiss,
  // React Native's web layer takes any scrolling for a drag, also that of a list which typing makes shorter.
  dismissedByDrag: { onTouchMove: dismiss },
  offerLanguage: (_locale, _input) => {},
} satisfies Keyboard;
