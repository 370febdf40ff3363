import { useRef, useState } from "react";
import type { Answer } from "#/services/askBackend";
import { showNotice } from "#/texts/eventTexts";
import { dropsSettled } from "./dropsSettled";
import { reorderItemsFromDragOrder } from "./reorderItemsFromDragOrder";
import type { Id } from "#/services/records";

interface Entry {
  id: Id;
}

interface CustomOrder<Item extends Entry> {
  /** The stored items in their current order, including hidden ones. */
  getStored: () => readonly Item[];
  store: (items: Item[]) => void;
  save: (ids: Id[]) => Promise<Answer<unknown>>;
}

const idsOf = (items: readonly Entry[]) => items.map(({ id }) => id);

/** A list's order while the user sorts it: shown at once, saved at the end, and reverted if the backend refuses it. */
export function useCustomOrder<Item extends Entry>({ getStored, store, save }: CustomOrder<Item>) {
  const [moved, showMoved] = useState<readonly Entry[]>();
  const newestOrder = useRef<readonly Entry[]>(undefined);
  const setMoved = (items: readonly Entry[] | undefined) => {
    newestOrder.current = items;
    showMoved(items);
  };
  const [isSaving, setIsSaving] = useState(false);
  const isUnderWay = useRef(false);

  /** Gives false while the last order is still being saved. */
  const saveOrder = async (): Promise<boolean> => {
    if (isUnderWay.current) return false;
    isUnderWay.current = true;
    await dropsSettled();
    const order = newestOrder.current ?? [];
    const before = idsOf(getStored());
    const wanted = idsOf(reorderItemsFromDragOrder(getStored(), order));
    if (wanted.join() !== before.join()) {
      setIsSaving(true);
      const { ok } = await save(wanted);
      // The list may have changed meanwhile, or be another user's by now.
      if (ok) store(reorderItemsFromDragOrder(getStored(), order));
      else showNotice("genericError_withTryAgain");
      setIsSaving(false);
    }
    isUnderWay.current = false;
    setMoved(undefined);
    return true;
  };

  return {
    isSaving,
    setMoved,
    saveOrder,
    /** Applies the unsaved order to the shown items. */
    inOrder: <Shown extends Entry>(shown: Shown[]): Shown[] =>
      moved ? reorderItemsFromDragOrder(shown, moved) : shown,
  };
}
