import { expect, test } from "@jest/globals";
import { press, startApp, waitFor } from "../app";
import { browser } from "../native/ExpoWebBrowser";
import { openedAddresses } from "../native/reactNative";

test("without a browser that opens inside the app, the system opens a page", async () => {
  browser.isThere = false;
  await startApp();
  await press(/terms/i);
  await waitFor(() => expect(openedAddresses).toEqual([expect.stringMatching(/^https?:/)]));
});
