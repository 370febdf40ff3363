import { Watched } from "#/platform/Watched";
import { movePlace, type Slot } from "./dropPlace";
import type { Id } from "#/services/records";

export interface Sortable {
  id: Id;
}

/** One item taken up out of a list. */
interface Lift<Item> {
  /** In the order that they had before. */
  items: readonly Item[];
  slots: Slot[];
  from: number;
  /** Where it would land now. */
  to: number;
  /** The first and the last place that it has been to: only there does anything move. */
  low: number;
  high: number;
}

const TAP_AFTER_DRAG_MS = 250;

const contains = ({ x, y, width, height }: Slot, left: number, top: number) =>
  top >= y && top < y + height && (width === 0 || (left >= x && left < x + width));

export const isSameOrder = (one: readonly Sortable[], other: readonly Sortable[]) =>
  one === other || (one.length === other.length && one.every(({ id }, i) => id === other[i]!.id));

/** What is being dragged in a list, from the first touch until it has come to rest. */
export class ItemDrag<Item extends Sortable> extends Watched<Lift<Item> | undefined> {
  private endedAt = -Infinity;
  private isHeld = false;

  constructor() {
    super(undefined);
  }

  /** Takes up what lies at this point. */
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
  /** Gives what was held, which glides to its place from now on. */
  readonly letGo = (): Lift<Item> | undefined => {
    const lift = this.isHeld ? this.get() : undefined;
    this.isHeld = false;
    return lift;
  };
  /** Gives the new order, if it is one. */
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
  /** Tells a tap from the end of a drag. */
  readonly hasJustMoved = () =>
    this.get() !== undefined || Date.now() - this.endedAt < TAP_AFTER_DRAG_MS;
}

/** The place where a lifted item comes to rest. */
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
