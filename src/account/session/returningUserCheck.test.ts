/*
 * Checks that a question begun early is used by the later call, so that its waiting time isn't
 * spent twice.
 */
import { afterEach, expect, it, vi } from "vitest";
import { setTokenDataInStorage } from "#/services/authTokenHandler";
import { scriptFetch } from "#/services/scriptedFetch";
import { beginReturningUserCheck, checkReturningUser } from "./returningUserCheck";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("has waited long enough for a silent backend while the steps before it did", async () => {
  const { sent } = scriptFetch(() => new Promise<never>(() => {}));
  await setTokenDataInStorage("token", "refresh", "2099-01-01T00:00:00Z", []);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  beginReturningUserCheck();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  // Goes past the 8000 ms at which the early check settles as "offline".
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await checkReturningUser()).toBe("offline");
  // Still one request: "offline" is taken as the answer, and only "undecided" would make the check
  // ask again.
  expect(sent).toHaveLength(1);
});
