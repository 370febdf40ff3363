import * as SecureStore from "expo-secure-store";
import { defaultDatabaseDirectory } from "expo-sqlite";
import { AsyncStorage } from "expo-sqlite/kv-store";
import { files } from "#/platform/files";
import { target } from "#/platform/target";
import { createPromiseQueue } from "../scheduling/promiseQueue";
import { createSecureStorage } from "./secureStorage";
import type { Changes, KeyValueStorage, SecureStorage } from "./types";

// Keeps what patients said out of an iPhone's backups.
if (target === "ios") files.makeFolder(defaultDatabaseDirectory).catch(() => undefined);

// The package writes several values over a second connection, which locks out all other reads and writes.
const turns = createPromiseQueue();

async function setMany(entries: Record<string, string>) {
  const pairs = Object.entries(entries);
  if (pairs.length > 0) await turns.add(() => AsyncStorage.multiSet(pairs));
}

async function readStarting(prefixes: string[], without: string[] = []) {
  const keys = await AsyncStorage.getAllKeys();
  const isWanted = (key: string) =>
    prefixes.some((prefix) => key.startsWith(prefix)) &&
    !without.some((start) => key.startsWith(start));
  const found = await AsyncStorage.multiGet(keys.filter(isWanted));
  return Object.fromEntries(found.filter((entry): entry is [string, string] => !!entry[1]));
}

/** The package can't write and remove in one step. Until the removal an empty text counts as none. */
async function make(changes: Changes) {
  const all = Object.entries(changes);
  const removed = all.flatMap(([key, text]) => (text === null ? key : []));
  const isWriting = removed.length < all.length;
  if (isWriting) await AsyncStorage.multiSet(all.map(([key, text]) => [key, text ?? ""]));
  const removal = removed.length > 0 ? AsyncStorage.multiRemove(removed) : undefined;
  await (isWriting ? removal?.catch(() => undefined) : removal);
}

export const storage = {
  getItem: (key) => turns.add(() => AsyncStorage.getItem(key)),
  setItem: (key, value) => turns.add(() => AsyncStorage.setItem(key, value)),
  getStarting: (prefix, without) => turns.add(() => readStarting([prefix], without)),
  setMany,
  // Phones let an app that goes to the background finish its writes.
  setManyBeforeEnd: setMany,
  update: (prefixes, decide) => turns.add(async () => make(decide(await readStarting(prefixes)))),
  removeMany: async (keys) => {
    if (keys.length > 0) await turns.add(() => AsyncStorage.multiRemove(keys));
  },
  keys: () => turns.add(() => AsyncStorage.getAllKeys()),
} satisfies KeyValueStorage;

// Readable after the first unlock, so that a notification can wake the app while the phone is locked.
const options = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

export const secureStorage = createSecureStorage(
  {
    getItem: (key) => SecureStore.getItemAsync(key, options),
    setItem: (key, value) => SecureStore.setItemAsync(key, value, options),
    removeItem: (key) => SecureStore.deleteItemAsync(key, options),
  },
  storage,
) satisfies SecureStorage;
