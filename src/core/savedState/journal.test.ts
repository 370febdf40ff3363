import { expect, it } from "vitest";
import { storeTexts } from "#/testing/storedTexts";
import { createJournal } from "./journal";

it("keeps what a page puts down while another one finishes what it had put down before", async () => {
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
