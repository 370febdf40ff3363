const DOUBLE_PRESS_MS = 300;

/**
 * For actions that a second press would undo or repeat. Returns a function that tells at each press whether it belongs
 * to a double press.
 */
export function watchDoublePresses(): (what?: unknown) => boolean {
  let last = { what: undefined as unknown, at: -Infinity };
  return (what) => {
    const before = last;
    last = { what, at: Date.now() };
    return what === before.what && last.at - before.at < DOUBLE_PRESS_MS;
  };
}
