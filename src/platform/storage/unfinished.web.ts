import type { Changes } from "./types";

const PLACE = "lumaro.unfinished/";
/** For browsers that refuse to store anything: lasts until the page is closed. */
const inMemory: Changes = {};

/** `localStorage` throws when it is forbidden or full. */
function attempt<T>(action: () => T): T | undefined {
  try {
    return action();
  } catch {
    return undefined;
  }
}

/** null is stored as an empty text. */
const textOf = (stored: string | null | undefined) => (stored === "" ? null : stored);

/**
 * Changes that the database has yet to take over, so they are newer than its content. `localStorage` still writes while
 * a page is being closed, has room of its own, and works when the database doesn't open.
 */
export const unfinished = {
  /** undefined if the database has the newest text. */
  get: (key: string): string | null | undefined =>
    key in inMemory
      ? inMemory[key]
      : textOf(attempt(() => localStorage.getItem(PLACE + key)) ?? undefined),
  all(): Changes {
    const keys = attempt(() => Object.keys(localStorage)) ?? [];
    const names = keys.filter((key) => key.startsWith(PLACE)).map((key) => key.slice(PLACE.length));
    const found = [...names, ...Object.keys(inMemory)].map((key) => [key, unfinished.get(key)]);
    return Object.fromEntries(found.filter(([, text]) => text !== undefined)) as Changes;
  },
  /** Returns whether all changes are kept after the page is closed. */
  add(changes: Changes): boolean {
    for (const [key, text] of Object.entries(changes)) {
      unfinished.drop(key);
      inMemory[key] = text;
      attempt(() => {
        localStorage.setItem(PLACE + key, text ?? "");
        delete inMemory[key];
      });
    }
    return Object.keys(changes).every((key) => !(key in inMemory));
  },
  drop(key: string): void {
    delete inMemory[key];
    attempt(() => localStorage.removeItem(PLACE + key));
  },
};
