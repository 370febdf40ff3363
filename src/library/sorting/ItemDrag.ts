import { Watched } from "#/platform/Watched";
import { movePlace, type Slot } from "./dropPlace";
import type { Id } from "#/services/records";

export interface Sortable {
  id: Id;
}

/** A dragged item. */
interface Lift<Item> {
  /** In the order from before the drag. */
  items: readonly Item[];
  slots: Slot[];
  from: number;
  /** The index at which it would be dropped now. */
  to: number;
  /** The lowest and highest index that it has reached. Only items between them have to move. */
  low: number;
  high: number;
}

const TAP_AFTER_DRAG_MS = 250;

const contains = ({ x, y, width, height }: Slot, left: number, top: number) =>
  top >= y && top < y + height && (width === 0 || (left >= x && left < x + width));

export const isSameOrder = (one: readonly Sortable[], other: readonly Sortable[]) =>
  one === other || (one.length === other.length && one.every(({ id }, i) => id === other[i]!.id));

/** The drag of a list's item, from the first touch until the dropped item has reached its place. */
export class ItemDrag<Item extends Sortable> extends Watched<Lift<Item> | undefined> {
  private endedAt = -Infinity;
  private isHeld = false;

  constructor() {
    super(undefined);
  }

  /** Starts to drag the item at this point. */
  readonly pickUp = (
    items: readonly Item[],
    slots: Slot[],
    x: number,
    y: number,
  ): Lift<Item> | undefined => {
    const from = slots.findIndex((slot) => contains(slot, x, y));
    if (this.get() || from < 0) return undefined;
    const lift = { items, slots, from, to: from, low: from, high: from };
    this.isHeld = true;
    this.set(lift);
    return lift;
  };
  readonly makeRoom = (to: number) => {
    const lift = this.get();
    if (!lift || !this.isHeld || lift.to === to) return;
    this.set({ ...lift, to, low: Math.min(lift.low, to), high: Math.max(lift.high, to) });
  };
  /** Drops the item, which then moves to its place. Gives undefined if none is held. */
  readonly drop = (): Lift<Item> | undefined => {
    const lift = this.isHeld ? this.get() : undefined;
    this.isHeld = false;
    return lift;
  };
  /** Ends the drag. Gives the new order if it has changed. */
  readonly settle = (): Item[] | undefined => {
    const lift = this.get();
    this.cancel();
    return lift && lift.to !== lift.from ? movePlace(lift.items, lift.from, lift.to) : undefined;
  };
  readonly cancel = () => {
    if (!this.get()) return;
    this.isHeld = false;
    this.endedAt = Date.now();
    this.set(undefined);
  };
  /** Distinguishes a tap from the end of a drag. */
  readonly hasJustMoved = () =>
    this.get() !== undefined || Date.now() - this.endedAt < TAP_AFTER_DRAG_MS;
}

/** The place of a dropped item. */
export function getRest(
  { slots, from, to }: Pick<Lift<unknown>, "slots" | "from" | "to">,
  columns: number,
): Slot {
  const goal = slots[to]!;
  // Rows differ in height: above a larger one the others have moved up by less.
  const surplus = columns === 1 && to > from ? goal.height - slots[from]!.height : 0;
  return { ...goal, y: goal.y + surplus };
}

/** How far an item steps aside for the lifted one. */
export function getShift(
  lift: Pick<Lift<unknown>, "slots" | "from" | "to"> | undefined,
  index: number,
  columns: number,
) {
  if (!lift) return { x: 0, y: 0 };
  const { slots, from, to } = lift;
  const step = index > from && index <= to ? -1 : index < from && index >= to ? 1 : 0;
  if (step === 0) return { x: 0, y: 0 };
  if (columns === 1) return { x: 0, y: step * slots[from]!.height };
  const own = slots[index]!;
  const next = slots[index + step]!;
  return { x: next.x - own.x, y: next.y - own.y };
}
