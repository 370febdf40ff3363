import { expect, test } from "@jest/globals";
import { endApp, press, see, startApp } from "../app";
import { emptyDisk } from "../machine/phone";
import { keychain } from "../native/ExpoSecureStore";
import { signIn } from "../signIn";

test("whoever installs the app again isn't signed in as the last user", async () => {
  await signIn();
  await press("Phrases");
  endApp();
  emptyDisk();
  expect(keychain.size).toBeGreaterThan(1);
  await startApp();
  await see("Create free account");
});
