import { unwrap, type DBSchema, type IDBPDatabase } from "idb";
import { browserDatabase } from "./browserDatabase";
import type { KeyValueStorage, SecureStorage } from "./types";

interface Schema extends DBSchema {
  texts: { key: string; value: string };
}

/** A text to store under a key, or null for none. */
type Changes = Record<string, string | null>;

/** What a page that went away was changing. Unlike the database, this place takes a text before the page is gone. */
const unfinished = {
  key: "lumaro.unfinished",
  read(): Changes {
    try {
      return JSON.parse(localStorage.getItem(unfinished.key) ?? "{}") as Changes;
    } catch {
      // Not allowed: then nothing was put there either.
      return {};
    }
  },
  write(changes: Changes) {
    try {
      if (Object.keys(changes).length === 0) localStorage.removeItem(unfinished.key);
      else localStorage.setItem(unfinished.key, JSON.stringify(changes));
    } catch {
      // Too big, or not allowed: the database may still make it.
    }
  },
  add: (changes: Changes) => unfinished.write({ ...unfinished.read(), ...changes }),
  /** Leaves alone what was put there meanwhile. */
  drop(done: Changes) {
    if (Object.keys(done).length === 0) return;
    const left = Object.entries(unfinished.read()).filter(([key, text]) => done[key] !== text);
    unfinished.write(Object.fromEntries(left));
  },
};

const database = browserDatabase<Schema>(
  "lumaro",
  (db) => void db.createObjectStore("texts"),
  (db) => change({}, db).catch(() => {}),
);

// Takes as long as reading the app's code, so it begins with it. A failure shows at the first use.
database().catch(() => {});

/**
 * Takes every step back when one of them fails. What was left unfinished, here or by another page, comes first: it is
 * older than this, and nothing has been written since.
 */
async function change(changes: Changes, db?: IDBPDatabase<Schema>): Promise<void> {
  const transaction = (db ?? (await database())).transaction("texts", "readwrite");
  const older = unfinished.read();
  const all = Object.entries({ ...older, ...changes });
  const underWay: Promise<unknown>[] = [transaction.done];
  try {
    for (const [key, text] of all)
      underWay.push(
        text === null ? transaction.store.delete(key) : transaction.store.put(text, key),
      );
    // A page that is going away lives long enough for this, but not for the commit that follows by itself.
    transaction.commit();
    await Promise.all(underWay);
    unfinished.drop(older);
  } catch (error) {
    void Promise.allSettled(underWay);
    // What no longer fits must not keep everything after it from being written.
    if (error instanceof DOMException && error.name === "QuotaExceededError")
      unfinished.drop(older);
    try {
      transaction.abort();
    } catch {
      // Ended by the failure itself.
    }
    throw error;
  }
}

/** A removal is never left undone: it can be all that ends a session. */
function removeMany(keys: string[]): Promise<void> {
  const removals = Object.fromEntries(keys.map((key) => [key, null]));
  unfinished.add(removals);
  return change(removals);
}

let opened: Promise<IDBObjectStore> | null = null;

/** What is read at one moment shares a transaction, which costs more than the reading. */
async function read(key: string): Promise<string | null> {
  opened ??= database()
    .then((db) => unwrap(db.transaction("texts").store))
    .finally(() => (opened = null));
  const request = (await opened).get(key) as IDBRequest<string | undefined>;
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result ?? null);
    request.onerror = (event) => {
      // Or it would end the transaction, and the other reads with it.
      event.preventDefault();
      reject(request.error);
    };
  });
}

export const storage = {
  getItem: read,
  setItem: (key, value) => change({ [key]: value }),
  removeItem: (key) => removeMany([key]),
  getMany: async (keys) => {
    const texts = await Promise.all(keys.map(read));
    return Object.fromEntries(keys.map((key, index) => [key, texts[index]!]));
  },
  getStarting: async (prefix, without = []) => {
    const { store } = (await database()).transaction("texts");
    const skipped = without.toSorted();
    const ranges = [prefix, ...skipped.map((start) => `${start}\uffff`)].map((from, index) =>
      IDBKeyRange.bound(from, skipped[index] ?? `${prefix}\uffff`, false, true),
    );
    const found = await Promise.all(
      ranges.map(async (range) => {
        const [keys, texts] = await Promise.all([store.getAllKeys(range), store.getAll(range)]);
        return keys.map((key, index) => [key, texts[index]!] as const);
      }),
    );
    return Object.fromEntries(found.flat());
  },
  setMany: (entries) => change(entries),
  setManyBeforeEnd: (entries) => {
    unfinished.add(entries);
    return change(entries);
  },
  removeMany,
  keys: async () => (await database()).getAllKeys("texts"),
} satisfies KeyValueStorage;

/** A database that opens late, or never, keeps nobody from signing in: it takes over what was stored meanwhile. */
export const secureStorage: SecureStorage = {
  ...storage,
  async setItem(key, value) {
    try {
      await change({ [key]: value });
    } catch (error) {
      unfinished.add({ [key]: value });
      if (unfinished.read()[key] !== value) throw error;
      // It may have opened in this moment.
      await change({}).catch(() => {});
    }
  },
  async getItem(key) {
    try {
      return await read(key);
    } catch (error) {
      const text = unfinished.read()[key];
      if (text === undefined) throw error;
      return text;
    }
  },
};
