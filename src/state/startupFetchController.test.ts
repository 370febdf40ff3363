import { expect, it, vi } from "vitest";
import { createStartupFetchController } from "./startupFetchController";

it("lets one fetch run and tells all who asked when it has ended", () => {
  const fetches = createStartupFetchController("organizations");
  const source = "profile";
  const first = vi.fn(() => {
    throw new Error("The view is gone");
  });
  // Asks again from within: that is a new fetch.
  const second = vi.fn(() => void expect(fetches.start({ source })).toBe(true));
  expect(fetches.start({ source, onComplete: first })).toBe(true);
  expect(fetches.start({ source, onComplete: second })).toBe(false);
  expect(fetches.getSnapshot()).toEqual({
    isInFlight: true,
    duplicateCount: 1,
    pendingCompletionCount: 2,
  });

  fetches.finish({ source, outcome: "error" });
  expect(first).toHaveBeenCalledTimes(1);
  expect(second).toHaveBeenCalledTimes(1);
  expect(fetches.getSnapshot()).toEqual({
    isInFlight: true,
    duplicateCount: 0,
    pendingCompletionCount: 0,
  });
});
