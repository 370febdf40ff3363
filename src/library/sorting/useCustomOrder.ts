import { useRef, useState } from "react";
import type { Answer } from "#/services/askBackend";
import { showNotice } from "#/texts/eventTexts";
import { reorderItemsFromDragOrder } from "./reorderItemsFromDragOrder";

interface Entry {
  id: number;
}

interface CustomOrder<Item extends Entry> {
  /** Everything that has a place in the order, shown or not, as it is stored at this moment. */
  getStored: () => readonly Item[];
  store: (items: Item[]) => void;
  save: (ids: number[]) => Promise<Answer<unknown>>;
}

const idsOf = (items: readonly Entry[]) => items.map(({ id }) => id);

/** An order that the user makes: seen at once, sent when it is done, and taken back where it is refused. */
export function useCustomOrder<Item extends Entry>({ getStored, store, save }: CustomOrder<Item>) {
  const [moved, setMoved] = useState<readonly Entry[]>();
  const [isSaving, setIsSaving] = useState(false);
  const isUnderWay = useRef(false);

  /** Gives false while the last order is still being saved. */
  const saveOrder = async (): Promise<boolean> => {
    if (isUnderWay.current) return false;
    const before = idsOf(getStored());
    const wanted = idsOf(reorderItemsFromDragOrder(getStored(), moved ?? []));
    if (wanted.join() !== before.join()) {
      isUnderWay.current = true;
      setIsSaving(true);
      const { ok } = await save(wanted);
      // The list may have changed meanwhile, or be another user's by now.
      if (ok) store(reorderItemsFromDragOrder(getStored(), moved ?? []));
      else showNotice("genericError_withTryAgain");
      isUnderWay.current = false;
      setIsSaving(false);
    }
    setMoved(undefined);
    return true;
  };

  return {
    isSaving,
    setMoved,
    saveOrder,
    /** Puts what is shown into the order that is being made. */
    inOrder: <Shown extends Entry>(shown: Shown[]): Shown[] =>
      moved ? reorderItemsFromDragOrder(shown, moved) : shown,
  };
}
