import { type RefObject, useEffect } from "react";
import type { View } from "react-native";

/** While a list is scrolled or searched, its rows change all the time. */
const REST_MS = 100;

const rowNumber = ({ dataset }: HTMLElement) => Number(dataset.row);

/** Sorts the rows in the page by their place on the screen, and sets their roles. */
function sortRows(list: HTMLElement): void {
  const rows = [...list.querySelectorAll<HTMLElement>("[data-row]")];
  const frame = rows[0]?.parentElement;
  // The list draws the frame of its rows itself, and entries must stand in what they are entries of.
  if (frame?.querySelector("[role=menuitem]")) frame.setAttribute("role", "menu");
  else if (frame?.querySelector("[data-row] > [role=listitem]")) frame.setAttribute("role", "list");
  const sorted = [...rows].sort((one, other) => rowNumber(one) - rowNumber(other));
  if (sorted.every((row, place) => row === rows[place])) return;
  // Moving an element takes the focus from it, so the focused row stays and the others are moved.
  const focused = sorted.find((row) => row.contains(document.activeElement));
  const place = focused ? sorted.indexOf(focused) : 0;
  focused?.before(...sorted.slice(0, place));
  frame?.append(...sorted.slice(focused ? place + 1 : 0));
}

/**
 * A long list uses its rows again wherever they fit, but keyboards and screen readers go by their
 * order in the page. `list` is a view around a list of `ListCell`s.
 */
export function useReadingOrder(list: RefObject<View | null>): void {
  useEffect(() => {
    const element = list.current as unknown as HTMLElement | null;
    if (!element) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const observer = new MutationObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(() => sortRows(element), REST_MS);
    });
    const onKeyDown = ({ key }: KeyboardEvent) => {
      if (key === "Tab") sortRows(element);
    };
    sortRows(element);
    observer.observe(element, { subtree: true, childList: true, attributeFilter: ["data-row"] });
    element.addEventListener("keydown", onKeyDown, { capture: true });
    return () => {
      clearTimeout(timer);
      observer.disconnect();
      element.removeEventListener("keydown", onKeyDown, { capture: true });
    };
  }, [list]);
}
