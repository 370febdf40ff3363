let settled: Promise<void> = Promise.resolve();
let end = () => {};

/** More than an item takes to come to rest. */
const LONGEST_MS = 500;

/** An item was let go and glides to its place. Its new place is told once it lies there. */
export function beginSettling(): void {
  settled = new Promise((resolve) => (end = resolve));
  setTimeout(end, LONGEST_MS);
}
export const endSettling = (): void => end();

/** Whoever saves an order at once after a drop waits for that drop. */
export const dropsSettled = (): Promise<void> => settled;
