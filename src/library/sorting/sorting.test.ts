/*
 * Checks the sorting arithmetic without drawing a screen. Tables cover how a partial order is
 * merged into a full list, which place a dragged row or card falls on, and how fast the list
 * scrolls near an edge. One longer test takes a single ItemDrag through taps, a refused second
 * pick-up, a drop and a settle; its steps share that state, so their order matters.
 */
import { expect, it, test, vi } from "vitest";
import { getEdgeStep } from "../frame/edgeScroll";
import { findCell, findRow, layOutCells, layOutRows, movePlace } from "./dropPlace";
import { getRest, getShift, ItemDrag } from "./ItemDrag";
import { reorderItemsFromDragOrder } from "./reorderItemsFromDragOrder";

/**
 * The id is the character code, so the same letter in two lists is the same item. A name must not
 * repeat a letter.
 */
const entries = (names: string) => [...names].map((name) => ({ id: name.charCodeAt(0), name }));
const namesOf = (items: { name: string }[]) => items.map(({ name }) => name).join("");

test.each([
  // Hidden items (H) keep their place, and removed ones (X) are ignored.
  ["ABHD", "DAB", "DAHB"],
  ["ABCD", "DXCA", "DBCA"],
  ["ABC", "", "ABC"],
])("%s dragged into %s becomes %s", (all, dragged, expected) => {
  // ABHD with DAB: the places of A, B and D are filled in turn with D, A and B, while H stays
  // third, giving DAHB.
  expect(namesOf(reorderItemsFromDragOrder(entries(all), entries(dragged)))).toBe(expected);
});

/**
 * Row 0 is 60 high. At 29 its lower edge is at 89, short of row 1's middle at 90; at 31 it is at
 * 91, so the place changes.
 */
const rows = layOutRows([60, 60, 100, 60]);
test.each([
  [0, 0, 0],
  [0, 29, 0],
  [0, 31, 1],
  [0, 111, 2],
  [0, 900, 3],
  [3, 171, 3],
  [3, 169, 2],
  [3, -50, 0],
])("row %i with its upper edge at %i goes to place %i", (from, top, place) => {
  expect(findRow(rows, from, top)).toBe(place);
});

const cells = layOutCells(7, { width: 120, height: 140 }, 3);
test.each([
  [0, 130, 10, 1],
  // Past the end of a line, below the last one, above the first one.
  [2, 310, 0, 3],
  [1, 120, 900, 6],
  [0, -70, -10, 0],
])("card %i at %i, %i goes to place %i", (from, x, y, place) => {
  expect(findCell(cells, from, x, y, 3)).toBe(place);
});

test.each([
  [0, 2],
  [3, 1],
])("rows of different heights make room where they will stand: from %i to %i", (from, to) => {
  // From 0 to 2 the heights become 40, 100, 60, 80, so the rows must stand at 0, 40, 140 and 200.
  const heights = [60, 40, 100, 80];
  const lift = { slots: layOutRows(heights), from, to };
  const stands = heights.map((_height, index) =>
    index === from ? getRest(lift, 1).y : lift.slots[index]!.y + getShift(lift, index, 1).y,
  );
  const later = layOutRows(movePlace(heights, from, to)).map(({ y }) => y);
  expect(movePlace(stands, from, to)).toEqual(later);
});

it("gives a new order only after a move, and distinguishes a tap from the end of a drag", () => {
  vi.useFakeTimers();
  const drag = new ItemDrag<{ id: number; name: string }>();
  const items = entries("ABCD");
  // The rows end at 280, so nothing lies at 500.
  expect(drag.pickUp(items, rows, 10, 500)).toBeUndefined();
  expect(drag.hasJustMoved()).toBe(false);
  drag.pickUp(items, rows, 10, 70);
  expect(drag.settle()).toBeUndefined();
  drag.pickUp(items, rows, 10, 70);
  drag.makeRoom(3);
  // Refused while B is still lifted; the drop below reports B's move.
  expect(drag.pickUp(items, rows, 10, 10)).toBeUndefined();
  expect(drag.drop()).toMatchObject({ from: 1, to: 3 });
  // A second drop, and a late position of the finger.
  expect(drag.drop()).toBeUndefined();
  drag.makeRoom(0);
  expect(namesOf(drag.settle()!)).toBe("ACDB");
  expect(drag.hasJustMoved()).toBe(true);
  vi.advanceTimersByTime(1000);
  expect(drag.hasJustMoved()).toBe(false);
  vi.useRealTimers();
});

test.each([
  [790, 10.8],
  [800, 12],
  [900, 12],
  [730, 0],
  [170, 0],
  [110, -10.8],
  [20, -12],
])("held at %i of 100 to 800, the list scrolls by %f", (pointer, step) => {
  expect(getEdgeStep(pointer, 100, 800)).toBeCloseTo(step);
});
