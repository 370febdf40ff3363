import type { DialogButton, DialogOptions } from "./types";

export type ShownDialog = DialogOptions & { id: number; buttons: DialogButton[] };

/** Holds the dialogs asked for; the first one is on screen. */
function createDialogQueue() {
  let queue: readonly ShownDialog[] = [];
  let lastId = 0;
  const listeners = new Set<() => void>();

  function replace(next: readonly ShownDialog[]) {
    queue = next;
    for (const listener of listeners) listener();
  }

  return {
    add(options: DialogOptions) {
      lastId += 1;
      const buttons = options.buttons?.length ? options.buttons : [{ text: "OK" }];
      replace([...queue, { ...options, buttons, id: lastId }]);
    },
    /** Closes the dialog with that id; a second close of the same one does nothing. */
    close(id: number, button?: DialogButton) {
      const shown = queue[0];
      if (shown?.id !== id) return;
      replace(queue.slice(1));
      if (button) button.onPress?.();
      else shown.onDismiss?.();
    },
    current: () => queue[0] ?? null,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

export const dialogQueue = createDialogQueue();
