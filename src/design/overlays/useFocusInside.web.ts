import { useEffect, type RefObject } from "react";
import type { View } from "react-native";

interface Layer {
  element: HTMLElement;
  opener: Element | null;
}

/** What lies open, the topmost last. Only that one keeps the focus. */
const layers: Layer[] = [];

/** The last step of the focus. A field that takes it by itself does so before its layer is known. */
let lastStep: { from: EventTarget | null; to: EventTarget | null } | undefined;
document.addEventListener("focusout", ({ target, relatedTarget }) => {
  lastStep = { from: target, to: relatedTarget };
});

function findOpener(layer: HTMLElement, focused: Element | null): Element | null {
  if (!layer.contains(focused)) return focused;
  return lastStep?.to === focused && lastStep?.from instanceof Element ? lastStep.from : null;
}

const focusable =
  'a[href], button, input, select, textarea, [tabindex]:not([tabindex="-1"]), [contenteditable="true"]';

function stops(element: HTMLElement): HTMLElement[] {
  return [...element.querySelectorAll<HTMLElement>(focusable)].filter(
    (stop) =>
      stop.tabIndex >= 0 &&
      !stop.matches(":disabled, [aria-disabled=true]") &&
      stop.getClientRects().length > 0,
  );
}

/** Text fields keep their key events to themselves, but Escape must still close what is open. */
function passOnEscape(event: KeyboardEvent) {
  if (!(event.target as Element).matches("input, textarea") || event.isComposing) return;
  setTimeout(() => {
    if (event.defaultPrevented) return;
    window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", cancelable: true }));
  });
}

function onKeyDown(event: KeyboardEvent) {
  const top = layers.at(-1)?.element;
  if (!top || document.querySelector("dialog[open]")) return;
  if (event.key === "Escape") passOnEscape(event);
  if (event.key !== "Tab") return;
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
  if (!top || top.contains(target) || target.closest("dialog, [data-placeholder]")) return;
  focusLayer(top);
}

/** Without a ring: the layer is no control, the next one is a Tab away. */
function focusLayer(element: HTMLElement) {
  element.style.outline = "none";
  element.focus({ preventScroll: true });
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
    const opener = findOpener(element, focused);
    const below = layers.find((other) => other.element.contains(opener));
    const entry: Layer = { element, opener };
    if (layers.push(entry) === 1) {
      document.addEventListener("keydown", onKeyDown, { capture: true });
      document.addEventListener("focusin", onFocusIn);
    }
    nameByTitle(element);
    if (!element.contains(focused)) focusLayer(element);

    return () => {
      layers.splice(layers.indexOf(entry), 1);
      if (layers.length === 0) {
        document.removeEventListener("keydown", onKeyDown, { capture: true });
        document.removeEventListener("focusin", onFocusIn);
      }
      // If this layer was opened by another one that has closed, the focus returns to the control that opened the first.
      for (const other of layers) if (element.contains(other.opener)) other.opener = entry.opener;
      const isLost =
        document.activeElement === document.body || element.contains(document.activeElement);
      if (!isLost) return;
      const next = entry.opener?.isConnected ? entry.opener : below?.opener;
      if (next instanceof HTMLElement) next.focus({ preventScroll: true });
    };
  }, [layer, enabled]);
}
