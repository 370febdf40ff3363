import { expect, test } from "@jest/globals";
import { press, startApp, waitFor } from "../app";
import { browser } from "../native/ExpoWebBrowser";
import { openedAddresses } from "../native/reactNative";

test("a page that no browser shows over the app is opened by the system", async () => {
  browser.isThere = false;
  await startApp();
  await press(/terms/i);
  await waitFor(() => expect(openedAddresses).toEqual([expect.stringMatching(/^https?:/)]));
});
