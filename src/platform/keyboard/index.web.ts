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
  const isShown = covered >= LEAST_HEIGHT && takesText(document.activeElement);
  fitPage(isShown ? view : undefined);
  height.set(isShown ? covered : 0);
}

/** Browsers lay the keyboard over the page, and what stands at its lower end, such as the button that sends. */
function fitPage(view: VisualViewport | undefined): void {
  document.documentElement.style.height = view ? `${view.height}px` : "";
  // Safari has moved the page up by then, for a field that the keyboard would have covered.
  document.body.style.translate = view?.offsetTop ? `0 ${view.offsetTop}px` : "";
}

function takesText(element: Element | null): element is HTMLElement {
  return element instanceof HTMLElement && element.matches("input, textarea, [contenteditable]");
}

window.visualViewport?.addEventListener("resize", measure);
window.visualViewport?.addEventListener("scroll", measure);

function dismiss(): void {
  const focused = document.activeElement;
  if (takesText(focused)) focused.blur();
}

const LONGEST_INVITATION_MS = 3000;

/**
 * Safari brings up the keyboard only for a field that gets the focus within a press, and leaves it there for the next
 * field. So one that nobody sees holds the place.
 */
function invite(): void {
  if (navigator.maxTouchPoints === 0 || height.get() > 0) return;
  const pressed = document.activeElement;
  const field = document.createElement("input");
  field.dataset.placeholder = "";
  field.tabIndex = -1;
  // Smaller letters would make Safari enlarge the page.
  field.style.cssText =
    "position: fixed; top: 0; left: 0; width: 1px; height: 1px; opacity: 0; font-size: 16px";
  document.body.append(field);
  field.focus({ preventScroll: true });
  const giveUp = setTimeout(() => {
    if (pressed instanceof HTMLElement) pressed.focus({ preventScroll: true });
  }, LONGEST_INVITATION_MS);
  field.addEventListener("blur", () => {
    clearTimeout(giveUp);
    field.remove();
  });
}

export const keyboard = {
  isVisible: () => height.get() > 0,
  subscribe: ({ onDidShow, onDidHide }) =>
    height.subscribe(() => (height.get() > 0 ? onDidShow?.(height.get()) : onDidHide?.())),
  dismiss,
  invite,
  // React Native's web layer takes any scrolling for a drag, also that of a list which typing makes shorter.
  dismissedByDrag: { onTouchMove: dismiss },
  offerLanguage: (_locale, _input) => {},
} satisfies Keyboard;
