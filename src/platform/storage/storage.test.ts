import { beforeEach, expect, it } from "vitest";
import { storage } from ".";
import { createSecureStorage } from "./secureStorage";
import type { SecureStorage } from "./types";

beforeEach(async () => storage.removeMany(await storage.keys()));

it("stores all of a set or nothing", async () => {
  await storage.setMany({ a: "old", b: "old" });
  const unstorable = { toString: () => "x", run: () => {} } as unknown as string;
  await expect(storage.setMany({ a: "new", b: unstorable, c: "new" })).rejects.toThrow();
  expect(await storage.getMany(["a", "b", "c"])).toEqual({ a: "old", b: "old", c: null });
});

it("keeps writes that overlap in the order they were asked for", async () => {
  await Promise.all([
    storage.setItem("a", "1"),
    storage.setMany({ a: "2", b: "2" }),
    storage.removeItem("b"),
    storage.setItem("a", "3"),
  ]);
  expect(await storage.getMany(["a", "b"])).toEqual({ a: "3", b: null });
  expect(await storage.keys()).toEqual(["a"]);
});

function place(values: Record<string, string>): SecureStorage {
  const pause = () => new Promise((resolve) => setTimeout(resolve, 1));
  return {
    getItem: async (key) => (await pause(), values[key] ?? null),
    setItem: async (key, value) => {
      await pause();
      values[key] = value;
    },
    removeItem: async (key) => {
      await pause();
      delete values[key];
    },
  };
}

it("moves tokens out of the plain store without undoing a newer one", async () => {
  const [safe, old]: Record<string, string>[] = [{}, { token: "first", role: "admin" }];
  const secure = createSecureStorage(place(safe!), place(old!));
  const found = secure.getItem("token");
  await secure.setItem("token", "second");
  expect(await found).toBe("first");
  expect(await secure.getItem("role")).toBe("admin");
  expect(safe).toEqual({ token: "second", role: "admin" });
  expect(old).toEqual({});
});
