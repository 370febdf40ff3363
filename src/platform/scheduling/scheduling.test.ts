/*
 * Checks with fake timers that a task waits for the transitions under way, but not endlessly, and
 * that a cancelled one never runs.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { afterInteractions, beginInteraction } from ".";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("waits for every transition under way, but not for one that never ends", () => {
  const task = vi.fn();
  const endFirst = beginInteraction();
  const endSecond = beginInteraction();
  afterInteractions(task);
  endFirst();
  vi.advanceTimersByTime(1000);
  expect(task).not.toHaveBeenCalled();
  endSecond();
  vi.advanceTimersByTime(600);
  expect(task).toHaveBeenCalledOnce();

  // Nobody ends this one: the task must still be waiting after 2900 ms and have run by 3600.
  beginInteraction();
  afterInteractions(task);
  vi.advanceTimersByTime(2900);
  expect(task).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(700);
  expect(task).toHaveBeenCalledTimes(2);
});

it("runs no cancelled task", () => {
  const task = vi.fn();
  const end = beginInteraction();
  const cancel = afterInteractions(task);
  end();
  // Cancelling must still work once the transition has ended.
  cancel();
  vi.advanceTimersByTime(5000);
  expect(task).not.toHaveBeenCalled();
});
