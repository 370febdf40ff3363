/*
 * Checks when the review prompt may appear, with the platform's request replaced by a spy and the
 * time of the last prompt written to storage beforehand. The first test covers the cooldown, the
 * second an unshown prompt and the restarted delay.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";

// Hoisted code runs before the imports, so the target is already set when the modules load.
vi.hoisted(() => {
  process.env.EXPO_PUBLIC_TARGET = "android";
});

import { storage } from "#/platform/storage";
import { storeReview } from "#/platform/storeReview";
import type { StoreReview } from "#/platform/storeReview/types";
import { AppRater } from "#/services/storeReview";

const platform: StoreReview = storeReview;
const key = "@appReview:lastPromptAt";
const hours = (count: number) => String(Date.now() - count * 3_600_000);

describe("the review prompt", () => {
  beforeEach(() => vi.restoreAllMocks());

  // Unreadable text and 0 count as never shown. The limit itself, 48 hours, already allows a new
  // prompt.
  it.each([
    [null, true],
    ["abc", true],
    ["0", true],
    [hours(47.9), false],
    [hours(48), true],
  ])("last shown at %s: shown again %s", async (stored, expected) => {
    const ask = vi.spyOn(platform, "requestInAppReview").mockResolvedValue(true);
    await (stored === null ? storage.removeMany([key]) : storage.setItem(key, stored));
    expect(await AppRater.promptForReview()).toBe(expected);
    expect(ask).toHaveBeenCalledTimes(expected ? 1 : 0);
  });

  it("doesn't count if the platform didn't show it, and appears once for several calls in a row", async () => {
    const ask = vi.spyOn(platform, "requestInAppReview").mockResolvedValue(false);
    await storage.removeMany([key]);
    expect(await AppRater.promptForReview()).toBe(false);
    expect(await storage.getItem(key)).toBeNull();

    ask.mockClear();
    // Only the timers are faked; `Date` stays real.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    AppRater.scheduleAutomaticPrompt();
    vi.advanceTimersByTime(500);
    AppRater.scheduleAutomaticPrompt();
    // The second call came at 500 ms, so at 1499 ms the prompt is still waiting. One more
    // millisecond starts it.
    vi.advanceTimersByTime(999);
    expect(AppRater.scheduledPromptTimeout).not.toBeNull();
    vi.advanceTimersByTime(1);
    vi.useRealTimers();
    await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1));
  });
});
