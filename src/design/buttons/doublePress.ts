const DOUBLE_PRESS_MS = 300;

/**
 * For what a second press takes back: gives the question, to be asked at each press, whether it is only the
 * other half of a double press.
 */
export function watchDoublePresses(): (what?: unknown) => boolean {
  let last = { what: undefined as unknown, at: -Infinity };
  return (what) => {
    const before = last;
    last = { what, at: Date.now() };
    return what === before.what && last.at - before.at < DOUBLE_PRESS_MS;
  };
}
