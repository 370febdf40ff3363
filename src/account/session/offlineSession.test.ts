/*
 * Checks on a fake clock that `unlessOffline` gives up on a request that never settles, and at
 * exactly which millisecond.
 */
import { afterEach, expect, it, vi } from "vitest";
import { scriptFetch } from "#/services/scriptedFetch";
import { unlessOffline } from "./offlineSession";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const silence = new Promise<never>(() => {});

// The question comes every 4000 ms. With the default limit of 7500 ms, the one at 4000 waits on
// and the one at 8000 gives up. `Infinity` rules the limit out, so only the dead network can end
// the wait.
it.each([
  ["a silent backend", true, undefined, 8000],
  ["a dead network", false, Infinity, 4000],
])("doesn't wait long for %s", async (_, isOnline, longestWaitMs, afterMs) => {
  vi.useFakeTimers();
  scriptFetch(() => ({})).network.isOnline = isOnline;
  const settled = vi.fn();
  void unlessOffline(silence, longestWaitMs).then(settled);
  await vi.advanceTimersByTimeAsync(afterMs - 1);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(settled).toHaveBeenCalledWith("offline");
});
