import { expect, test } from "@jest/globals";
import { endApp, press, see, startApp } from "../app";
import { emptyDisk } from "../machine/phone";
import { keychain } from "../native/ExpoSecureStore";
import { signIn } from "../signIn";

test("after a reinstallation the last user isn't signed in", async () => {
  await signIn();
  await press("Phrases");
  endApp();
  emptyDisk();
  expect(keychain.size).toBeGreaterThan(1);
  await startApp();
  await see("Create free account");
});
