import type { OnBackPress } from "./types";

const handlers: { handle: () => boolean }[] = [];

/** Escape works as the back button, unless a field, a menu or a dialog has handled it. */
function onKeyDown(event: KeyboardEvent): void {
  if (event.key !== "Escape" || event.defaultPrevented || event.isComposing || event.repeat) return;
  if (document.querySelector("dialog[open]")) return;
  for (const { handle } of [...handlers].reverse()) {
    if (!handle()) continue;
    event.preventDefault();
    return;
  }
}

export const onBackPress = ((handle) => {
  const entry = { handle };
  if (handlers.push(entry) === 1) window.addEventListener("keydown", onKeyDown);
  return () => {
    const index = handlers.indexOf(entry);
    if (index < 0) return;
    handlers.splice(index, 1);
    if (handlers.length === 0) window.removeEventListener("keydown", onKeyDown);
  };
}) satisfies OnBackPress;
