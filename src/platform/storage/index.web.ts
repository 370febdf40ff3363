import { unwrap, type DBSchema } from "idb";
import { browserDatabase } from "./browserDatabase";
import type { Changes, KeyValueStorage, SecureStorage } from "./types";
import { unfinished } from "./unfinished";

interface Schema extends DBSchema {
  texts: { key: string; value: string };
}

const database = browserDatabase<Schema>(
  "lumaro",
  (db) => void db.createObjectStore("texts"),
  () => void finish(),
);

// Opens the database while the app's code is still loading. A failure shows at the first use.
database().catch(() => {});

type Ask = (texts: IDBObjectStore) => Promise<Changes>;

/** Makes all changes in one transaction, or none. */
async function make(asked: Changes | Ask): Promise<void> {
  const transaction = (await database()).transaction("texts", "readwrite");
  const underWay: Promise<unknown>[] = [];
  const follow = (step: Promise<unknown>) => {
    // The error is reported by `Promise.all` below.
    step.catch(() => {});
    underWay.push(step);
  };
  follow(transaction.done);
  try {
    const changes = typeof asked === "function" ? await asked(unwrap(transaction.store)) : asked;
    const left = unfinished.all();
    for (const [key, text] of Object.entries(changes))
      follow(text === null ? transaction.store.delete(key) : transaction.store.put(text, key));
    // A page that is being closed still makes this commit, but not the automatic one that would follow.
    transaction.commit();
    await Promise.all(underWay);
    // Keeps changes that were added in the meantime.
    for (const key of Object.keys(changes))
      if (key in left && unfinished.get(key) === left[key]) unfinished.drop(key);
  } catch (error) {
    try {
      transaction.abort();
    } catch {
      // The error has already aborted it.
    }
    throw error;
  }
}

/** Writes changes that this page or another one left unfinished. Those that still don't fit remain there. */
async function finish(): Promise<void> {
  for (const key of Object.keys(unfinished.all()))
    await make(async (texts) => {
      // By now all earlier transactions are done, and have dropped the unfinished changes they replace.
      await settled(texts.getKey(key));
      const text = unfinished.get(key);
      return text === undefined ? {} : { [key]: text };
    }).catch(() => {});
}

async function change(asked: Changes | Ask): Promise<void> {
  await make(asked);
  await finish();
}

/**
 * Notes removals as unfinished, so that they are made up for at the next start: removing the tokens is what signs a
 * user out.
 */
function removalOf(keys: string[]): Changes {
  const removal = Object.fromEntries(keys.map((key) => [key, null]));
  unfinished.add(removal);
  return removal;
}

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = (event) => {
      // Otherwise the error would abort the transaction, and the other reads with it.
      event.preventDefault();
      reject(request.error);
    };
  });

let opened: Promise<IDBObjectStore> | null = null;

/** Reads at the same moment share a transaction, since opening one takes longer than reading. */
async function read(key: string): Promise<string | null> {
  const left = unfinished.get(key);
  if (left !== undefined) return left;
  opened ??= database()
    .then((db) => unwrap(db.transaction("texts").store))
    .finally(() => (opened = null));
  return (await settled((await opened).get(key) as IDBRequest<string | undefined>)) ?? null;
}

async function readStarting(texts: IDBObjectStore, prefixes: string[], without: string[] = []) {
  const skipped = without.toSorted();
  const ranges = prefixes.flatMap((prefix) =>
    [prefix, ...skipped.map((start) => `${start}\uffff`)].map((from, index) =>
      IDBKeyRange.bound(from, skipped[index] ?? `${prefix}\uffff`, false, true),
    ),
  );
  const found = await Promise.all(
    ranges.map(async (range) => {
      const reading = [texts.getAllKeys(range), texts.getAll(range)] as const;
      const [keys, values] = await Promise.all([settled(reading[0]), settled(reading[1])]);
      return keys.map((key, index) => [String(key), values[index] as string] as const);
    }),
  );
  const isAsked = (key: string) =>
    prefixes.some((prefix) => key.startsWith(prefix)) &&
    !without.some((start) => key.startsWith(start));
  const left = Object.entries(unfinished.all()).filter(([key]) => isAsked(key));
  const all = { ...Object.fromEntries(found.flat()), ...Object.fromEntries(left) };
  return Object.fromEntries(
    Object.entries(all).filter((entry): entry is [string, string] => !!entry[1]),
  );
}

export const storage = {
  getItem: read,
  setItem: (key, value) => change({ [key]: value }),
  getStarting: async (prefix, without = []) =>
    readStarting(unwrap((await database()).transaction("texts").store), [prefix], without),
  setMany: (entries) => change(entries),
  setManyBeforeEnd: (entries) => {
    unfinished.add(entries);
    return change(entries);
  },
  update: (prefixes, decide) =>
    change(async (texts) => decide(await readStarting(texts, prefixes))),
  removeMany: (keys) => change(removalOf(keys)),
  keys: async () => (await database()).getAllKeys("texts"),
} satisfies KeyValueStorage;

/** Keeps changes as unfinished if the database is full or doesn't open, so that users can still sign in. */
async function keep(changes: Changes): Promise<void> {
  try {
    await change(changes);
  } catch (error) {
    if (!unfinished.add(changes)) throw error;
  }
}

export const secureStorage = {
  getItem: read,
  setItem: (key, value) => keep({ [key]: value }),
  removeMany: (keys) => keep(removalOf(keys)),
} satisfies SecureStorage;
