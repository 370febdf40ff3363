/** An item's place in the list, in points. */
export interface Slot {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The place of a dragged row: it passes a neighbour as soon as its leading edge reaches that one's middle. */
export function findRow(slots: readonly Slot[], from: number, top: number): number {
  "worklet";
  const own = slots[from];
  if (!own) return from;
  const bottom = top + own.height;
  let to = from;
  for (let i = 0; i < slots.length; i++) {
    const { y, height } = slots[i]!;
    const middle = y + height / 2;
    if (i < from && top <= middle && to >= from) to = i;
    if (i > from && bottom >= middle) to = i;
  }
  return to;
}

/** The same for cards, by the nearest cell. Past the end of a line the next one goes on. */
export function findCell(
  slots: readonly Slot[],
  from: number,
  x: number,
  y: number,
  columns: number,
): number {
  "worklet";
  const own = slots[from];
  if (!own) return from;
  const cell = Math.round(y / own.height) * columns + Math.round(x / own.width);
  return cell < 0 ? from : Math.min(cell, slots.length - 1);
}

/** The list with one of its items at another place. */
export function movePlace<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const others = items.filter((_item, index) => index !== from);
  return [...others.slice(0, to), items[from]!, ...others.slice(to)];
}

/** Rows lie below each other, as high as each of them is. */
export function layOutRows(heights: readonly number[]): Slot[] {
  let y = 0;
  return heights.map((height) => {
    const slot = { x: 0, y, width: 0, height };
    y += height;
    return slot;
  });
}

export function layOutCells(
  count: number,
  cell: { width: number; height: number },
  columns: number,
): Slot[] {
  return Array.from({ length: count }, (_, index) => ({
    ...cell,
    x: (index % columns) * cell.width,
    y: Math.floor(index / columns) * cell.height,
  }));
}
