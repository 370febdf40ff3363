import type { SecureStorage } from "./types";

/**
 * Keeps values in the protected store, and moves there what earlier versions left in the plain one.
 * Operations run one after another, so that a value being moved never replaces a newer one.
 */
export function createSecureStorage(safe: SecureStorage, old: SecureStorage): SecureStorage {
  let last: Promise<unknown> = Promise.resolve();
  function inTurn<T>(operation: () => Promise<T>): Promise<T> {
    const result = last.then(operation);
    last = result.catch(() => undefined);
    return result;
  }

  return {
    getItem: (key) =>
      inTurn(async () => {
        const value = await safe.getItem(key);
        if (value !== null) return value;
        const left = await old.getItem(key);
        if (left === null) return null;
        await safe.setItem(key, left);
        await old.removeItem(key);
        return left;
      }),
    setItem: (key, value) =>
      inTurn(async () => {
        await safe.setItem(key, value);
        await old.removeItem(key);
      }),
    removeItem: (key) =>
      inTurn(async () => {
        await old.removeItem(key);
        await safe.removeItem(key);
      }),
  };
}
