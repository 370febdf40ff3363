import { vi } from "vitest";
import type { Changes, KeyValueStorage } from "#/platform/storage/types";

/** For tests: a storage in memory. `written` lists the keys of each `setMany`. */
export function storeTexts(saved: Record<string, unknown> = {}) {
  const texts = new Map(
    Object.entries(saved).map(([key, value]) => [
      key,
      typeof value === "string" ? value : JSON.stringify(value),
    ]),
  );
  const setMany = vi.fn(async (entries: Record<string, string>) => {
    for (const [key, value] of Object.entries(entries)) texts.set(key, value);
  });
  const storage = {
    getItem: vi.fn(async (key: string) => texts.get(key) ?? null),
    setItem: vi.fn(async (key: string, value: string) => void texts.set(key, value)),
    getStarting: vi.fn(async (prefix: string, without: string[] = []) =>
      Object.fromEntries(
        [...texts].filter(
          ([key]) => key.startsWith(prefix) && !without.some((start) => key.startsWith(start)),
        ),
      ),
    ),
    setMany,
    setManyBeforeEnd: (entries: Record<string, string>) => setMany(entries),
    update: vi.fn(
      async (prefixes: string[], decide: (found: Record<string, string>) => Changes) => {
        const found = [...texts].filter(([key]) =>
          prefixes.some((prefix) => key.startsWith(prefix)),
        );
        for (const [key, text] of Object.entries(decide(Object.fromEntries(found))))
          if (text === null) texts.delete(key);
          else texts.set(key, text);
      },
    ),
    removeMany: vi.fn(async (keys: string[]) => keys.forEach((key) => texts.delete(key))),
    keys: vi.fn(async () => [...texts.keys()]),
  } satisfies KeyValueStorage;
  const written = () => storage.setMany.mock.calls.map(([entries]) => Object.keys(entries));
  return { storage, texts, written };
}
