// @vitest-environment jsdom
import type { DBSchema, IDBPDatabase } from "idb";
import { beforeEach, expect, it, vi } from "vitest";
import { wait } from "#/platform/scheduling/wait";
import { secureStorage, storage } from ".";
import { browserDatabase } from "./browserDatabase";
import { createSecureStorage } from "./secureStorage";

/**
 * Starts all reads in the same tick, so that they can share one transaction. Missing keys come
 * back as null.
 */
const readMany = async ({ getItem }: Pick<typeof storage, "getItem">, keys: string[]) =>
  Object.fromEntries(await Promise.all(keys.map(async (key) => [key, await getItem(key)])));

// `keys` lists what the database holds, not changes still noted as unfinished, so a test has to
// see its own unfinished changes through.
beforeEach(async () => storage.removeMany(await storage.keys()));

it("stores all entries or none", async () => {
  await storage.setMany({ a: "old", b: "old" });
  // A function can't be cloned into the database, so the put for `b` throws after the one for `a`
  // was requested. The abort that follows has to undo `a`, and `c` is not reached.
  const unstorable = { toString: () => "x", run: () => {} } as unknown as string;
  await expect(storage.setMany({ a: "new", b: unstorable, c: "new" })).rejects.toThrow();
  expect(await readMany(storage, ["a", "b", "c"])).toEqual({ a: "old", b: "old", c: null });
});

it("returns all texts with a prefix except the excluded ones", async () => {
  const texts = {
    "a/1": "one",
    "a/long": "list",
    "a/long/1": "long",
    "a/long/2": "long",
    "a/old.1": "long",
    "a/z": "last",
  };
  // The keys `a` and `b/1` lie just outside the prefix `a/`.
  await storage.setMany({ ...texts, a: "0", "b/1": "other" });
  const { "a/long/1": _1, "a/long/2": _2, "a/old.1": _3, ...short } = texts;
  // The exclusions are given unsorted on purpose. Sorted, they split the prefix into the ranges
  // from `a/` to `a/long/`, from there to `a/old.`, and on to the end. Unsorted, a range would end
  // before it starts, which IndexedDB rejects. `a/long` stays, being shorter than the excluded
  // `a/long/`.
  expect(await storage.getStarting("a/", ["a/old.", "a/long/"])).toEqual(short);
  expect(await storage.getStarting("a/")).toEqual(texts);
});

it("applies overlapping writes in the order of the calls", async () => {
  // Write transactions on one store run in the order of their creation, so the removal of `b`
  // comes after its write and `a` ends as 3.
  await Promise.all([
    storage.setItem("a", "1"),
    storage.setMany({ a: "2", b: "2" }),
    storage.removeMany(["b"]),
    storage.setItem("a", "3"),
  ]);
  expect(await readMany(storage, ["a", "b"])).toEqual({ a: "3", b: null });
  expect(await storage.keys()).toEqual(["a"]);
});

it("allows no other write during an update", async () => {
  await storage.setMany({ count: "0", "counted/1": "x", other: "y" });
  // The prefix `count` also matches the one `counted/` key that exists at a time, so each run adds
  // exactly 1. If two runs read the same count, the total after 20 runs would be below 20.
  const countOn = () =>
    storage.update(["count"], ({ count, ...others }) => ({
      count: String(Number(count) + Object.keys(others).length),
      "counted/1": null,
      "counted/2": "x",
    }));
  await Promise.all(Array.from({ length: 20 }, countOn));
  expect(await storage.getStarting("")).toEqual({ count: "20", "counted/2": "x", other: "y" });
});

it("keeps changes that don't fit for later, and makes all others", async () => {
  const put = IDBObjectStore.prototype.put;
  const full = vi.spyOn(IDBObjectStore.prototype, "put").mockImplementation(function (
    this: IDBObjectStore,
    text,
    key,
  ) {
    // Stands in for a full database: "long text" has 9 characters and fails, "1" fits.
    if (String(text).length > 5) throw new DOMException("Full", "QuotaExceededError");
    return put.call(this, text, key);
  });
  await storage.removeMany(["a"]);
  // The caller learns of the failure although the text was noted beforehand and can still be read.
  await expect(storage.setManyBeforeEnd({ long: "long text" })).rejects.toThrow("Full");
  await secureStorage.setItem("token", "long token");
  // After its own write this also retries the noted texts, each in a transaction of its own, so
  // their failure neither undoes `a` nor rejects the call.
  await storage.setItem("a", "1");
  expect(await readMany(storage, ["long", "a"])).toEqual({ long: "long text", a: "1" });
  expect(await secureStorage.getItem("token")).toBe("long token");
  await secureStorage.removeMany(["token"]);
  full.mockRestore();
  // With room again, any successful change also writes what was left. The token doesn't return,
  // since its removal replaced the noted text.
  await storage.setItem("a", "2");
  expect(Object.keys(localStorage)).toEqual([]);
  expect(await storage.getStarting("")).toEqual({ long: "long text", a: "2" });
});

it("finishes the writes of a closed page at the next start", async () => {
  await storage.setMany({ a: "old", b: "old" });
  // This reaches connections that are already open too, because `endWithPage` looks the method up
  // on the prototype at each call.
  const keep = vi.spyOn(IDBDatabase.prototype, "transaction").mockImplementation(() => {
    throw new Error("The page is gone");
  });
  await expect(storage.setManyBeforeEnd({ a: "new" })).rejects.toThrow();
  keep.mockRestore();

  // Importing again after the reset runs the module anew with its own connection, as a new page
  // would.
  vi.resetModules();
  const { storage: next } = await import(".");
  expect(await readMany(next, ["a", "b"])).toEqual({ a: "new", b: "old" });
  await next.setItem("a", "newer");
  vi.resetModules();
  // A third start must not bring back the change that the second one finished.
  expect(await (await import(".")).storage.getItem("a")).toBe("newer");
});

it("never overwrites a newer text with an unfinished change", async () => {
  const gone = vi.spyOn(IDBDatabase.prototype, "transaction").mockImplementation(() => {
    throw new Error("The page is gone");
  });
  await expect(storage.setManyBeforeEnd({ a: "old" })).rejects.toThrow();
  gone.mockRestore();
  // Writing `b` ends by retrying the noted "old". That transaction waits behind the write of
  // "new", which drops the note when it succeeds, so nothing is left to write.
  await Promise.all([storage.setItem("a", "new"), storage.setItem("b", "1")]);
  expect(await readMany(storage, ["a", "b"])).toEqual({ a: "new", b: "1" });
});

it("rejects while the browser forbids storage, and works afterwards", async () => {
  const forbid = () => {
    throw new DOMException("Access is denied", "SecurityError");
  };
  const open = vi.spyOn(IDBFactory.prototype, "open").mockImplementation(forbid);
  vi.resetModules();
  const { storage: forbidden } = await import(".");
  await expect(forbidden.getItem("a")).rejects.toThrow("denied");
  open.mockRestore();
  // The failed opening was forgotten, so this read opens a new connection instead of repeating the
  // old error.
  expect(await forbidden.getItem("a")).toBeNull();
});

it("keeps tokens while the database doesn't open", async () => {
  const busy = vi.spyOn(IDBDatabase.prototype, "transaction").mockImplementation(() => {
    throw new Error("The database doesn't open");
  });
  await secureStorage.setItem("token", "t1");
  expect(await secureStorage.getItem("token")).toBe("t1");
  // A key without a noted change needs the database, so its error comes through instead of a null
  // that would look like a missing value.
  await expect(secureStorage.getItem("other")).rejects.toThrow();
  busy.mockRestore();
  await storage.setItem("a", "1");
  expect(await readMany(storage, ["token", "a"])).toEqual({ token: "t1", a: "1" });
});

function place(values: Record<string, string>) {
  // The delay lets overlapping operations interleave unless the caller queues them.
  const pause = () => new Promise((resolve) => setTimeout(resolve, 1));
  return {
    getItem: async (key: string) => (await pause(), values[key] ?? null),
    setItem: async (key: string, value: string) => {
      await pause();
      values[key] = value;
    },
    removeItem: async (key: string) => {
      await pause();
      delete values[key];
    },
    removeMany: async (keys: string[]) => {
      await pause();
      for (const key of keys) delete values[key];
    },
  };
}

it("moves tokens out of the plain store without overwriting a newer one", async () => {
  const safe: Record<string, string> = {};
  const plain: Record<string, string> = { token: "first", role: "admin" };
  const secure = createSecureStorage(place(safe), place(plain));
  // Not awaited, so that the move of "first" is still under way when "second" is set. Without the
  // queue, the move could write last.
  const found = secure.getItem("token");
  await secure.setItem("token", "second");
  expect(await found).toBe("first");
  expect(await secure.getItem("token")).toBe("second");
  expect(await secure.getItem("role")).toBe("admin");
  expect(safe).toEqual({ token: "second", role: "admin" });
  expect(Object.values(plain).join()).not.toMatch(/first|second|admin/);
});

it("uses tokens that the phone failed to store until the app is closed", async () => {
  const safe: Record<string, string> = {};
  const broken = place(safe);
  const secure = createSecureStorage(broken, place({}));
  await secure.setItem("token", "first");
  const refuse = () => Promise.reject(new Error("No space left"));
  // Changes the object that the secure storage already holds, so its next calls fail.
  Object.assign(broken, { setItem: refuse, removeItem: refuse });
  await expect(secure.setItem("token", "second")).rejects.toThrow("space");
  expect(await secure.getItem("token")).toBe("second");
  // Resolves although the protected value can't be removed: its mark is gone from the plain store,
  // and without it "first" no longer counts.
  await secure.removeMany(["token"]);
  expect(await secure.getItem("token")).toBeNull();
});

it("rejects when an unprotected token can't be removed", async () => {
  const full = { ...place({ token: "old" }), removeMany: () => Promise.reject(new Error("full")) };
  const secure = createSecureStorage(place({}), full);
  await expect(secure.removeMany(["token"])).rejects.toThrow("unprotected");
  // The failed removal is still remembered as null, which hides the token that is left in the
  // plain store.
  expect(await secure.getItem("token")).toBeNull();
});

it("ignores tokens that an earlier installation left in the keychain", async () => {
  const secure = createSecureStorage(place({ token: "last user's" }), place({}));
  expect(await secure.getItem("token")).toBeNull();
  await secure.setItem("token", "mine");
  expect(await secure.getItem("token")).toBe("mine");
  await secure.removeMany(["token"]);
  expect(await secure.getItem("token")).toBeNull();
});

it("aborts the transactions of a page that is left, except writes", async () => {
  interface Schema extends DBSchema {
    texts: { key: string; value: string };
  }
  const create = (fresh: IDBPDatabase<Schema>) => void fresh.createObjectStore("texts");
  const database = await browserDatabase<Schema>("left", create, () => {})();
  const writing = database.transaction("texts", "readwrite");
  void writing.store.put("new", "a");
  // Once committed, a transaction can't be aborted, which is what spares this write when the page
  // is left.
  writing.commit();
  const reading = database.transaction("texts");
  // Listeners run before `dispatchEvent` returns, so `reading` is aborted here, and transactions
  // opened below count as opened while leaving.
  window.dispatchEvent(new Event("pagehide"));
  // Listeners of the same event save their data now.
  const last = database.transaction("texts", "readwrite");
  void last.store.put("last", "b");
  last.commit();
  // Aborted in a microtask, as it has no commit of its own by then, unlike `last`.
  const late = database.transaction("texts");
  for (const one of [reading, late]) await expect(one.done).rejects.toThrow("Abort");
  // The wait outlasts the timer that ends the leaving state; otherwise the read below would be
  // aborted as well.
  await Promise.all([writing.done, last.done, wait(10)]);
  expect(await database.getAll("texts")).toEqual(["new", "last"]);
});
