import { expect, it, vi } from "vitest";
import { createStartupFetchController } from "./startupFetchController";

it("runs one fetch at a time, and calls all callbacks at its end", () => {
  const fetches = createStartupFetchController("organizations");
  const source = "profile";
  const first = vi.fn(() => {
    throw new Error("The view is gone");
  });
  // Starts a new fetch from within a callback.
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
