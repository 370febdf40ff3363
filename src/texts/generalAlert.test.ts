// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { dialogQueue } from "#/platform/dialog/dialogQueue";
import { network } from "#/platform/network";
import { publishStore } from "#/state/storeHandle";
import { setAppTexts } from "./appTextsSection";
import { alertGeneral } from "./generalAlert";

beforeEach(() => {
  const { store } = createAppStore();
  publishStore(store);
  const texts = { networkError: "No network", premiumBuyFailure: "Something failed" };
  const appTexts = Object.entries(texts).map(([name, text]) => ({ name, text }));
  store.dispatch(setAppTexts({ culture: "en-US", appTexts }));
});
afterEach(() => vi.restoreAllMocks());

it.each([
  ["says at once what is known of a network that doesn't answer", false, "No network"],
  ["blames nothing on a slow network", true, "Something failed"],
])("%s", async (_, isInternetReachable, message) => {
  vi.spyOn(network, "refresh").mockReturnValue(new Promise(() => {}));
  const known = { ...network.current(), isInternetReachable };
  vi.spyOn(network, "current").mockReturnValue(known);
  const askedAt = Date.now();
  await alertGeneral();
  const dialog = dialogQueue.current();
  expect(dialog).toMatchObject({ message });
  dialogQueue.close(dialog?.id ?? 0);
  expect(Date.now() - askedAt).toBeLessThan(1000);
});
