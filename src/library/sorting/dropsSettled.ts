let settled: Promise<void> = Promise.resolve();
let end = () => {};

/** Longer than a dropped item glides. */
const LONGEST_MS = 500;

/** An item was dropped and glides to its place. The list gets the new order when it arrives. */
export function beginSettling(): void {
  settled = new Promise((resolve) => (end = resolve));
  setTimeout(end, LONGEST_MS);
}
export const endSettling = (): void => end();

/** Resolves when a dropped item has arrived, so that a save right after the drop includes it. */
export const dropsSettled = (): Promise<void> => settled;
