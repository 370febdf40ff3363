import type { Id } from "#/services/records";

interface Entry {
  id: Id;
}

/** Applies a new order of the shown items to the whole list. Hidden items keep their place. */
export function reorderItemsFromDragOrder<Item extends Entry>(
  all: readonly Item[],
  dragged: readonly Entry[],
): Item[] {
  const byId = new Map(all.map((item) => [item.id, item]));
  const moved = dragged.flatMap(({ id }) => byId.get(id) ?? []);
  const movedIds = new Set(moved.map(({ id }) => id));
  let next = 0;
  return all.map((item) => (movedIds.has(item.id) ? moved[next++]! : item));
}
