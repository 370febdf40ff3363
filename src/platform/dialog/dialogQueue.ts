import { Watched } from "../Watched";
import type { DialogButton, DialogOptions } from "./types";

export type ShownDialog = DialogOptions & { id: number; buttons: DialogButton[] };

const queue = new Watched<readonly ShownDialog[]>([]);
let lastId = 0;

/** The requested dialogs. The first one is on screen. */
export const dialogQueue = {
  add(options: DialogOptions) {
    lastId += 1;
    const buttons = options.buttons?.length ? options.buttons : [{ text: "OK" }];
    queue.set([...queue.get(), { ...options, buttons, id: lastId }]);
  },
  /** Closes the dialog with that id; a second close of the same one does nothing. */
  close(id: number, button?: DialogButton) {
    const [shown, ...others] = queue.get();
    if (shown?.id !== id) return;
    queue.set(others);
    if (button) button.onPress?.();
    else shown.onDismiss?.();
  },
  current: () => queue.get()[0] ?? null,
  subscribe: queue.subscribe,
};
