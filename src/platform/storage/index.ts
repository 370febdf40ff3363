import { AsyncStorage } from "expo-sqlite/kv-store";
import * as SecureStore from "expo-secure-store";
import { createPromiseQueue } from "../scheduling/promiseQueue";
import { createSecureStorage } from "./secureStorage";
import type { KeyValueStorage, SecureStorage } from "./types";

// Each write is a transaction of its own, and two at a time would lock each other out.
const writes = createPromiseQueue();

async function setMany(entries: Record<string, string>) {
  const pairs = Object.entries(entries);
  if (pairs.length > 0) await writes.add(() => AsyncStorage.multiSet(pairs));
}

export const storage = {
  getItem: (key) => AsyncStorage.getItem(key),
  setItem: (key, value) => writes.add(() => AsyncStorage.setItem(key, value)),
  removeItem: (key) => writes.add(() => AsyncStorage.removeItem(key)),
  getMany: async (keys) => {
    const found = new Map(keys.length > 0 ? await AsyncStorage.multiGet(keys) : []);
    return Object.fromEntries(keys.map((key) => [key, found.get(key) ?? null]));
  },
  getStarting: async (prefix, without = []) => {
    const keys = await AsyncStorage.getAllKeys();
    const isWanted = (key: string) =>
      key.startsWith(prefix) && !without.some((start) => key.startsWith(start));
    const wanted = keys.filter(isWanted);
    const found = wanted.length > 0 ? await AsyncStorage.multiGet(wanted) : [];
    return Object.fromEntries(found.filter((entry): entry is [string, string] => !!entry[1]));
  },
  setMany,
  // A phone lets an app that goes to the background finish its writes.
  setManyBeforeEnd: setMany,
  removeMany: async (keys) => {
    if (keys.length > 0) await writes.add(() => AsyncStorage.multiRemove(keys));
  },
  keys: () => AsyncStorage.getAllKeys(),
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
