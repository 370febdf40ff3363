import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import type { SecureStorage } from "./types";

/** Marks in the plain store that the protected one holds the value. */
const KEPT_SAFE = "@secure";

/**
 * Keeps values in the protected store, and moves there what earlier versions left in the plain one. A protected value
 * counts only with its mark in the plain store: an iPhone's keychain outlives the app, and a new installation must not
 * be signed in as the last user. Operations run one after another, so that moving a value never overwrites a newer one.
 */
export function createSecureStorage(
  safe: Omit<SecureStorage, "removeMany"> & { removeItem(key: string): Promise<void> },
  plain: SecureStorage,
): SecureStorage {
  const { add: inTurn } = createPromiseQueue();

  /**
   * Values that the device failed to store, or null if it failed to remove them. They apply until the app is closed.
   */
  const refused = new Map<string, string | null>();

  async function keep(key: string, value: string, mark: string | null): Promise<void> {
    await safe.setItem(key, value);
    if (mark !== KEPT_SAFE) await plain.setItem(key, KEPT_SAFE);
    refused.delete(key);
  }

  return {
    getItem: (key) =>
      inTurn(async () => {
        const own = refused.get(key);
        if (own !== undefined) return own;
        const found = await plain.getItem(key);
        if (found === KEPT_SAFE) return safe.getItem(key);
        if (found !== null) await keep(key, found, found);
        return found;
      }),
    setItem: (key, value) =>
      inTurn(async () => {
        refused.set(key, value);
        await keep(key, value, await plain.getItem(key));
      }),
    /** A value counts as removed when either its mark or the value itself is gone. */
    removeMany: (keys) =>
      inTurn(async () => {
        for (const key of keys) refused.set(key, null);
        const areUnmarked = await plain.removeMany(keys).then(
          () => true,
          () => false,
        );
        const removal = Promise.all(
          keys.map(async (key) => {
            await safe.removeItem(key);
            const left = areUnmarked ? null : await plain.getItem(key);
            if (left !== null && left !== KEPT_SAFE)
              throw new Error("An unprotected value is left");
          }),
        );
        await (areUnmarked ? removal.catch(() => undefined) : removal);
        for (const key of keys) refused.delete(key);
      }),
  };
}
