import type { Changes } from "./types";

const PLACE = "lumaro.unfinished/";
/** Where the browser refuses any other place: as long as the page is open. */
const inMemory: Changes = {};

/** A browser can forbid it altogether, or be full. */
function attempt<T>(action: () => T): T | undefined {
  try {
    return action();
  } catch {
    return undefined;
  }
}

/** Nothing is stored as an empty text. */
const textOf = (stored: string | null | undefined) => (stored === "" ? null : stored);

/**
 * What the database has yet to take over, so it is newer than that. Unlike the database, this place takes a text before
 * a page is gone, has room of its own, and is there where the database doesn't open.
 */
export const unfinished = {
  /** Undefined for what the database knows best. */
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
  /** Gives whether all of it outlives the page. */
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
