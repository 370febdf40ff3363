/*
 * Lets a write run out of space and checks both the reported reason and that neither the target
 * nor the incoming folder keeps a part of it.
 */
import { expect, test } from "@jest/globals";
import { startApp } from "../app";
import { diskSpace } from "../native/ExpoSQLite";

test("a phone that is nearly full keeps no incomplete file, and says why", async () => {
  await startApp();
  const { files, isStorageFull } =
    require("../../src/platform/files") as typeof import("../../src/platform/files");
  const sound = `${files.cacheFolder}/sound`;
  diskSpace.bytesForFiles = 1000;
  // Turns the rejection into a value; 3000 bytes can't fit into the 1000 left.
  const failure = await files.write(sound, new Uint8Array(3000)).catch((error: unknown) => error);
  expect(isStorageFull(failure)).toBe(true);
  expect(await files.exists(sound)).toBe(false);
  expect(await files.list(`${files.cacheFolder}/incoming`)).toEqual([]);
});
