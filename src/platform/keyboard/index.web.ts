import { Watched } from "../Watched";
import type { Keyboard } from "./types";

/** Smaller than any on-screen keyboard, larger than the bars that browsers show and hide. */
const LEAST_HEIGHT = 120;

/** The keyboard's height, 0 while it is hidden. */
const height = new Watched(0);

/** The keyboard is open if a field has the focus and the visible part of the page has shrunk. */
function measure(): void {
  const view = window.visualViewport;
  if (!view) return;
  const covered = Math.round(window.innerHeight - view.height * view.scale);
  const isShown = covered >= LEAST_HEIGHT && takesText(document.activeElement);
  fitPage(isShown ? view : undefined);
  height.set(isShown ? covered : 0);
}

/** Shrinks the page to its visible part: otherwise the keyboard covers its lower end, such as the send button. */
function fitPage(view: VisualViewport | undefined): void {
  document.documentElement.style.height = view ? `${view.height}px` : "";
  // Safari has scrolled to the focused field by then, so the page is moved along.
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
 * Safari opens the keyboard only for a field that is focused during a press, and keeps it open for the next field. So
 * an invisible field has the focus until the real one appears.
 */
function invite(): void {
  if (navigator.maxTouchPoints === 0 || height.get() > 0) return;
  const pressed = document.activeElement;
  const field = document.createElement("input");
  field.dataset.placeholder = "";
  field.tabIndex = -1;
  // Safari zooms in on fields with a smaller font.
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
  // React Native's web layer treats any scrolling as a drag, even when a list only gets shorter while typing.
  dismissedByDrag: { onTouchMove: dismiss },
  offerLanguage: (_locale, _input) => {},
} satisfies Keyboard;
