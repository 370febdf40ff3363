import { unwrap, type DBSchema, type IDBPDatabase, type IDBPObjectStore } from "idb";
import { browserDatabase } from "./browserDatabase";
import type { KeyValueStorage, SecureStorage } from "./types";

interface Schema extends DBSchema {
  texts: { key: string; value: string };
}

/** What a page that went away was writing. Unlike the database, this place takes a text before the page is gone. */
const unfinished = {
  key: "lumaro.unfinished",
  read() {
    try {
      return localStorage.getItem(unfinished.key);
    } catch {
      // Not allowed: then nothing was put there either.
      return null;
    }
  },
  keep(entries: Record<string, string>) {
    try {
      localStorage.setItem(unfinished.key, JSON.stringify(entries));
    } catch {
      // Too big, or not allowed: the database may still make it.
    }
  },
  /** Leaves alone what was put there meanwhile. */
  drop(text: string | null) {
    if (text !== null && unfinished.read() === text) localStorage.removeItem(unfinished.key);
  },
};

async function finish(db: IDBPDatabase<Schema>) {
  const text = unfinished.read();
  if (text === null) return;
  const transaction = db.transaction("texts", "readwrite");
  const entries = Object.entries(JSON.parse(text) as Record<string, string>);
  await Promise.all([
    ...entries.map(([key, value]) => transaction.store.put(value, key)),
    transaction.done,
  ]);
  unfinished.drop(text);
}

const database = browserDatabase<Schema>(
  "lumaro",
  (db) => void db.createObjectStore("texts"),
  (db) => finish(db).catch(() => localStorage.removeItem(unfinished.key)),
);

// Takes as long as reading the app's code, so it begins with it. A failure shows at the first use.
database().catch(() => {});

type Texts = IDBPObjectStore<Schema, ["texts"], "texts", "readwrite">;

/** Takes every step back when one of them fails. */
async function change(steps: ((texts: Texts) => Promise<unknown>)[]): Promise<void> {
  const transaction = (await database()).transaction("texts", "readwrite");
  const older = unfinished.read();
  const underWay: Promise<unknown>[] = [transaction.done];
  try {
    for (const step of steps) underWay.push(step(transaction.store));
    // A page that is going away lives long enough for this, but not for the commit that follows by itself.
    transaction.commit();
    await Promise.all(underWay);
    unfinished.drop(older);
  } catch (error) {
    void Promise.allSettled(underWay);
    try {
      transaction.abort();
    } catch {
      // Ended by the failure itself.
    }
    throw error;
  }
}

const setMany = (entries: Record<string, string>) =>
  change(
    Object.entries(entries).map(
      ([key, value]) =>
        (texts) =>
          texts.put(value, key),
    ),
  );

const removeMany = (keys: string[]) => change(keys.map((key) => (texts) => texts.delete(key)));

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
  setItem: (key, value) => setMany({ [key]: value }),
  removeItem: (key) => removeMany([key]),
  getMany: async (keys) => {
    const texts = await Promise.all(keys.map(read));
    return Object.fromEntries(keys.map((key, index) => [key, texts[index]!]));
  },
  getStarting: async (prefix, without) => {
    const { store } = (await database()).transaction("texts");
    const ranges = [
      IDBKeyRange.bound(prefix, without, false, true),
      IDBKeyRange.bound(`${without}\uffff`, `${prefix}\uffff`),
    ];
    const found = await Promise.all(
      ranges.map(async (range) => {
        const [keys, texts] = await Promise.all([store.getAllKeys(range), store.getAll(range)]);
        return keys.map((key, index) => [key, texts[index]!] as const);
      }),
    );
    return Object.fromEntries(found.flat());
  },
  setMany,
  setManyBeforeEnd: (entries) => {
    unfinished.keep(entries);
    return setMany(entries);
  },
  removeMany,
  keys: async () => (await database()).getAllKeys("texts"),
} satisfies KeyValueStorage;

export const secureStorage: SecureStorage = storage;
