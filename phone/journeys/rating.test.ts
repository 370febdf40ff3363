import { expect, test } from "@jest/globals";
import { press, see, shown, waitFor } from "../app";
import { isIos } from "../machine/phone";
import { openedAddresses } from "../native/reactNative";
import { signIn } from "../signIn";

test("the app is rated on its page in the store, but not on iPhones while it has none", async () => {
  await signIn();
  await press("Settings");
  await press("Settings");
  await see("Share the app");
  if (isIos) return expect(shown()).not.toContain("Rate the app");
  await press("Rate the app");
  await waitFor(() => expect(openedAddresses).toEqual([expect.stringMatching(/^market:/)]));
});
