import { expect, test } from "@jest/globals";
import { startApp } from "../app";

test("whoever reads while the app saves gets what is there", async () => {
  await startApp();
  // As the app itself has it.
  const { storage, secureStorage } =
    require("../../src/platform/storage") as typeof import("../../src/platform/storage");
  await storage.setMany({ language: "phrases" });
  await secureStorage.setItem("token", "T");
  const read: Promise<string | null>[] = [];
  for (let count = 0; count < 40; count += 1) {
    void storage.setMany({ one: `${count}`, other: "x".repeat(10_000) });
    read.push(storage.getItem("language"), secureStorage.getItem("token"));
  }
  expect(new Set(await Promise.all(read))).toEqual(new Set(["phrases", "T"]));
});
