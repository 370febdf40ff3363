import { useEffect, type RefObject } from "react";
import type { View } from "react-native";

interface Layer {
  element: HTMLElement;
  opener: Element | null;
}

/** What lies open, the topmost last. Only that one keeps the focus. */
const layers: Layer[] = [];

const focusable =
  'a[href], button, input, select, textarea, [tabindex]:not([tabindex="-1"]), [contenteditable="true"]';

function stops(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(focusable)].filter(
    (stop) =>
      stop.tabIndex >= 0 &&
      !stop.matches(":disabled, [aria-disabled=true]") &&
      stop.checkVisibility(),
  );
}

function onKeyDown(event: KeyboardEvent) {
  const top = layers.at(-1)?.element;
  if (event.key !== "Tab" || !top || document.querySelector("dialog[open]")) return;
  const all = stops(top);
  const focused = document.activeElement;
  const end = event.shiftKey ? all[0] : all.at(-1);
  const isInside = top.contains(focused) && focused !== top;
  if (isInside && focused !== end) return;
  event.preventDefault();
  (event.shiftKey ? all.at(-1) : all[0])?.focus();
}

function onFocusIn(event: FocusEvent) {
  const top = layers.at(-1)?.element;
  const target = event.target as Element;
  if (!top || top.contains(target) || target.closest("dialog")) return;
  top.focus({ preventScroll: true });
}

/** The title that the layer shows is its name for screen readers too. */
function nameByTitle(element: HTMLElement) {
  if (element.ariaLabel) return;
  const title = element.querySelector("[role=heading], h1, h2, h3");
  if (!title) return;
  title.id ||= `title-${Math.random().toString(36).slice(2)}`;
  element.setAttribute("aria-labelledby", title.id);
}

/** Keeps the focus inside a layer while it is open, and gives it back to where it was. */
export function useFocusInside(layer: RefObject<View | null>, enabled = true): void {
  useEffect(() => {
    const element = layer.current as unknown as HTMLElement | null;
    if (!enabled || !element) return;

    const focused = document.activeElement;
    const below = layers.find((other) => other.element.contains(focused));
    // A field that takes the focus by itself has it already, and its opener is unknown.
    const entry: Layer = { element, opener: element.contains(focused) ? null : focused };
    if (layers.push(entry) === 1) {
      document.addEventListener("keydown", onKeyDown);
      document.addEventListener("focusin", onFocusIn);
    }
    element.style.outline = "none";
    if (!element.contains(focused)) element.focus({ preventScroll: true });
    nameByTitle(element);

    return () => {
      layers.splice(layers.indexOf(entry), 1);
      if (layers.length === 0) {
        document.removeEventListener("keydown", onKeyDown);
        document.removeEventListener("focusin", onFocusIn);
      }
      // One sheet often opens the next and goes: the focus then belongs to who opened the first.
      for (const other of layers) if (element.contains(other.opener)) other.opener = entry.opener;
      const isLost =
        document.activeElement === document.body || element.contains(document.activeElement);
      if (!isLost) return;
      const opener = entry.opener?.isConnected ? entry.opener : below?.opener;
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
    };
  }, [layer, enabled]);
}
