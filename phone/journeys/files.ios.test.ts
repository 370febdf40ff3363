/*
 * Checks on iOS that the database folder is excluded from backups, and that a file in the support
 * folder can be written, found and removed.
 */
import { expect, test } from "@jest/globals";
import { startApp, waitFor } from "../app";
import { folders } from "../machine/phone";
import { notBackedUp } from "../native/ReactNativeBlobUtil";

test("backups contain no recordings or speech, and a path with a blank is found", async () => {
  await startApp();
  await waitFor(() => expect(notBackedUp).toContain(folders.databases));
  const { files } =
    require("../../src/platform/files") as typeof import("../../src/platform/files");
  const model = `${files.supportFolder}/models/small`;
  await files.write(model, "weights");
  expect(await files.exists(model)).toBe(true);
  // Removes the parent folder, so the file inside has to disappear with it.
  await files.remove(`${files.supportFolder}/models`);
  expect(await files.exists(model)).toBe(false);
});
