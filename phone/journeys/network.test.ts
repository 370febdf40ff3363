import { expect, test } from "@jest/globals";
import { startApp, waitFor } from "../app";
import { network as around, setRadio } from "../native/RNCNetInfo";

test("a phone that reaches the backend counts as online, whatever else the network blocks", async () => {
  around.isOpen = false;
  await startApp();
  const { network } =
    require("../../src/platform/network") as typeof import("../../src/platform/network");
  const isOnline = (expected: boolean) =>
    waitFor(() => expect(network.current().isInternetReachable).toBe(expected));
  await isOnline(true);
  setRadio(false);
  await isOnline(false);
  expect((await network.refresh()).isInternetReachable).toBe(false);
  setRadio(true);
  await isOnline(true);
  expect((await network.refresh()).isInternetReachable).toBe(true);
});
