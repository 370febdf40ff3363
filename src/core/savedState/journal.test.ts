import { expect, it, vi } from "vitest";
import { storeTexts } from "#/testing/storedTexts";
import { createJournal } from "./journal";

it("keeps new items of one page while another page finishes the earlier ones", async () => {
  const { storage } = storeTexts();
  const open = () => createJournal<{ say: string }>(storage, "left/");
  const read = async (journal: ReturnType<typeof open>) =>
    journal.read(await storage.getStarting("left/"));
  const [older, newer] = [open(), open()];
  const [first, second] = [{ say: "a" }, { say: "b" }];
  await older.write([first]);
  expect(await read(newer)).toEqual([first]);
  await older.write([first, second]);
  await newer.clear();
  expect(await read(open())).toEqual([second]);
  const now = await storage.getStarting("left/");
  expect([first, second].map((item) => older.isDone(item, now))).toEqual([true, false]);
});

it("keeps the order after the clock was set back, and doesn't read the page's own items", async () => {
  vi.useFakeTimers({ now: 2_000_000_000_000 });
  const { storage } = storeTexts();
  const [former, next, last] = [1, 2, 3].map(() =>
    createJournal<{ say: string }>(storage, "left/"),
  );
  await former!.write([{ say: "a" }]);
  vi.setSystemTime(1_900_000_000_000);
  const left = next!.read(await storage.getStarting("left/"));
  await next!.write([...left, { say: "b" }]);
  const texts = await storage.getStarting("left/");
  vi.useRealTimers();
  expect(next!.read(texts)).toEqual([]);
  expect(last!.read(texts)).toEqual([{ say: "a" }, { say: "b" }]);
});
