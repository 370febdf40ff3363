import { expect, it } from "vitest";
import { storeTexts } from "#/testing/storedTexts";
import { createJournal } from "./journal";

it("keeps what a page puts down while another one finishes what it had put down before", async () => {
  const { storage } = storeTexts();
  const open = () => createJournal<string>(storage, "left/");
  const [older, newer] = [open(), open()];
  await older.write(["a"]);
  expect(newer.read(await storage.getStarting("left/"))).toEqual(["a"]);
  await older.write(["a", "b"]);
  await newer.remove();
  expect(open().read(await storage.getStarting("left/"))).toEqual(["a", "b"]);
});
