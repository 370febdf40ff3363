import { beforeEach, expect, it, vi } from "vitest";
import {
  hasStartupCompleted,
  markStartupLoaderHidden,
  resetStartupCompletion,
  runAfterStartupCompletion,
  runAfterStartupCompletionInteractions,
  subscribeToStartupCompletion,
} from "./startupCompletion";

beforeEach(resetStartupCompletion);

it("runs each waiting callback once, in order, with the time of completion", () => {
  const calls: string[] = [];
  runAfterStartupCompletion(({ completedAtMs }) => calls.push(`first ${completedAtMs}`));
  const cancel = runAfterStartupCompletion(() => calls.push("cancelled"));
  runAfterStartupCompletion(() => calls.push("second"));
  cancel();
  expect(hasStartupCompleted()).toBe(false);

  expect(markStartupLoaderHidden(5)).toEqual({ completedAtMs: 5 });
  expect(markStartupLoaderHidden(6)).toEqual({ completedAtMs: 5 });
  expect(calls).toEqual(["first 5", "second"]);

  runAfterStartupCompletion(() => calls.push("late"));
  expect(calls.at(-1)).toBe("late");
});

it("calls all listeners, even if one removes itself", () => {
  const second = vi.fn();
  const remove = subscribeToStartupCompletion(() => remove());
  subscribeToStartupCompletion(second);
  markStartupLoaderHidden();
  expect(second).toHaveBeenCalledTimes(1);
});

it("can still be cancelled between completion and the end of the interactions", async () => {
  const cancelled = vi.fn();
  const run = vi.fn();
  const cancel = runAfterStartupCompletionInteractions(cancelled);
  runAfterStartupCompletionInteractions(run);
  markStartupLoaderHidden(5);
  expect(run).not.toHaveBeenCalled();
  cancel();
  await vi.waitFor(() => expect(run).toHaveBeenCalledWith({ completedAtMs: 5 }));
  expect(cancelled).not.toHaveBeenCalled();
});
