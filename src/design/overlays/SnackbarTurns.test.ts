/*
 * Checks the timing and the queue of `SnackbarTurns` on a fake clock that starts at 0. `start`
 * plays the store's section and its view, and the log lines carry the time at which each turn
 * began.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { SnackbarState } from "#/state/snackbarSection";
import { SnackbarTurns } from "./SnackbarTurns";

beforeEach(() => vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

/** A section with its view: tells each turn with the moment at which it began. */
function start() {
  const log: string[] = [];
  let section: SnackbarState = {};
  const turns = new SnackbarTurns(
    ({ phase, current }) => log.push(`${Date.now()} ${phase} ${current?.message ?? ""}`.trim()),
    (id) => {
      section = Object.fromEntries(Object.entries(section).filter(([key]) => key !== id));
    },
  );
  // Counts up, so equal texts still get different ids.
  let lastId = 1_700_000_000_000;
  const add = (...messages: string[]) => {
    for (const message of messages) section = { ...section, [++lastId]: { message } };
    // Still lists what the first call takes, so the second call repeats ids that are already
    // taken. The third tells the shortened section.
    const told = section;
    turns.add(told);
    // A view may tell the same state twice.
    turns.add(told);
    turns.add(section);
  };
  return { log, add, turns, left: () => Object.keys(section).length };
}

it("shows a single notice for the sum of its three phases", () => {
  const { log, add, left } = start();
  add("a");
  // A notice leaves the section when its turn begins, not when it ends.
  expect(left()).toBe(0);
  vi.runAllTimers();
  expect(log).toEqual(["0 fadingIn a", "300 shown a", "4300 fadingOut a", "4450 idle"]);
});

it("shortens the turn of a notice for a waiting one, but lets it be read", () => {
  const { log, add } = start();
  add("a");
  vi.advanceTimersByTime(1000);
  // "a" has been shown since 300, so its end moves from 4300 to 300 + 1500 = 1800. It is told as
  // shown a second time, which is why those lines are filtered out.
  add("b");
  vi.advanceTimersByTime(1300);
  expect(log.filter((line) => !line.includes("shown"))).toEqual([
    "0 fadingIn a",
    "1800 fadingOut a",
    "1950 idle",
    "1950 fadingIn b",
  ]);
});

it("shows each of several added at once, the last one for the full time", () => {
  const { log, add } = start();
  add("a", "b", "c");
  vi.runAllTimers();
  expect(log.filter((line) => line.includes("shown"))).toEqual([
    "300 shown a",
    "2250 shown b",
    "4200 shown c",
  ]);
  // From one notice to the next it takes 1500 + 150 + 300 = 1950. "c" has none behind it: 4200 +
  // 4000 + 150 = 8350.
  expect(log.at(-1)).toBe("8350 idle");
});

it("lets the same words wait only once", () => {
  const { log, add, left } = start();
  add("added");
  // The first "added" is already on screen and no longer queued, so one more may wait. The next
  // equals the last in the queue and is dropped.
  add("added", "added", "failed");
  add("failed");
  expect(left()).toBe(2);
  vi.runAllTimers();
  const begun = log.flatMap((line) => line.split(" fadingIn ")[1] ?? []);
  expect(begun).toEqual(["added", "added", "failed"]);
});

it("does not begin a running fade anew", () => {
  const { log, add } = start();
  add("a");
  // In the middle of the fade-out, which runs from 4300 to 4450.
  vi.advanceTimersByTime(4400);
  add("b");
  vi.advanceTimersByTime(50);
  expect(log.slice(2)).toEqual(["4300 fadingOut a", "4450 idle", "4450 fadingIn b"]);
});
