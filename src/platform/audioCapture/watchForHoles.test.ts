/*
 * Runs the hole check and the settling on a fake clock, with no microphone. The tests let time
 * pass and hand over pieces of 20 ms; a hole is time that passes without a piece. The last test
 * feeds the delays from `hear` into `createSettling`, as the two have to agree on what a delay is.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createSettling } from "./settle";
import { watchForHoles } from "./watchForHoles";

const PIECE_MS = 20;
const onHole = vi.fn();
let holes: ReturnType<typeof watchForHoles>;

beforeEach(() => {
  vi.useFakeTimers();
  onHole.mockClear();
  holes = watchForHoles(onHole);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** `share`: the sound's length as a part of the time that passes. */
function hear(ms: number, share = 1): void {
  // The clock moves first, as a piece arrives only once its time has passed. A check that is due
  // at the same moment therefore runs before the piece counts.
  for (let at = 0; at < ms; at += PIECE_MS) {
    vi.advanceTimersByTime(PIECE_MS);
    holes.hear(PIECE_MS * share);
  }
}

it.each<[string, () => void]>([
  ["switches to another", () => (vi.advanceTimersByTime(150), hear(900))],
  ["gives its sound at a wrong rate", () => hear(2000, 1 / 3)],
  ["falls silent for good", () => vi.advanceTimersByTime(1000)],
])("notices at any time a microphone that %s", (_case, happen) => {
  // Covers a hole before and after the list of 8 checks has filled up. The checks end with the
  // first report, so even lasting silence gives one call.
  for (const before of [100, 5000]) {
    holes = watchForHoles(onHole);
    holes.begin(0);
    hear(before);
    onHole.mockClear();
    happen();
    expect(onHole).toHaveBeenCalledTimes(1);
  }
});

it("finds no hole when a busy app takes the sound late", () => {
  holes.begin(0);
  hear(1000);
  // Only about 5 checks fall into these 500 ms, fewer than the 8 in a row that a report needs, and
  // the late piece then brings the delay back to 0.
  vi.advanceTimersByTime(500);
  holes.hear(500);
  hear(5000);
  const findHole = holes.end();
  // What is due was fixed by `end`, so this time doesn't count as a hole.
  vi.advanceTimersByTime(100);
  findHole();
  expect(onHole).not.toHaveBeenCalled();
});

it("finds a hole also while a busy app takes all sound late", () => {
  holes.begin(0);
  hear(1000);
  const lateMs = 300;
  const { setTimeout } = globalThis;
  vi.stubGlobal("setTimeout", (run: () => void, ms: number) => setTimeout(run, ms + lateMs));
  vi.advanceTimersByTime(lateMs);
  hear(4000);
  expect(onHole).not.toHaveBeenCalled();
  // The delay grows from 300 to 450 ms. Less the timer's own 300, that leaves 150, which is over
  // the limit of 80. Eight checks of 400 ms each fit into the next 4000.
  vi.advanceTimersByTime(150);
  hear(4000);
  expect(onHole).toHaveBeenCalledTimes(1);
});

// Too short for 8 checks, so only the function from `end` can report these. The 150 ms would pass
// as samples dropped at the stop (80 + 100) if the last check hadn't been late too.
it.each([
  [150, 200],
  [200, 40],
])("finds a hole of %i ms when it is stopped %i ms later", (hole, after) => {
  holes.begin(0);
  hear(700);
  vi.advanceTimersByTime(hole);
  hear(after);
  const findHole = holes.end();
  vi.advanceTimersByTime(50);
  expect(onHole).not.toHaveBeenCalled();
  findHole();
  expect(onHole).toHaveBeenCalledTimes(1);
});

/** The first moments of a microphone, as [milliseconds, sound]. */
type Course = [number, "quiet" | "speech" | "nothing"][];

it.each<[string, boolean, Course, heldMs: number, countingMs: number]>([
  ["it runs evenly", false, [[5000, "speech"]], 120, 120],
  [
    "it has restarted",
    false,
    [
      [60, "quiet"],
      [200, "nothing"],
      [5000, "quiet"],
    ],
    380,
    120,
  ],
  [
    "a wireless headset is ready",
    true,
    [
      [1000, "quiet"],
      [300, "nothing"],
      [5000, "quiet"],
    ],
    1420,
    120,
  ],
  ["a wireless headset must have been ready before", true, [[5000, "quiet"]], 2520, 2520],
  [
    "a sentence that spans a restart is over",
    true,
    [
      [500, "speech"],
      [300, "nothing"],
      [400, "speech"],
      [5000, "quiet"],
    ],
    1320,
    120,
  ],
])("holds the sound back until %s", (_case, willRestart, course, heldMs, countingMs) => {
  // The 100 ms must have come before the current piece, which is then added: 120 ms. After a
  // restart, 60 + 200 + 120 gives 380. With no restart, patience ends 2500 ms after the first
  // piece, which came at 20: 2520.
  const settle = createSettling(100, willRestart);
  const rate = 16_000;
  const length = (rate * PIECE_MS) / 1000;
  let passed = 0;
  for (const [ms, what] of course)
    for (let at = 0; at < ms; at += PIECE_MS) {
      vi.advanceTimersByTime(PIECE_MS);
      passed += PIECE_MS;
      if (what === "nothing") continue;
      const loudness = what === "speech" ? 0.1 : 0.0001;
      const samples = new Float32Array(length).fill(loudness);
      // Without `begin` no checks run; only the delay is used.
      const delay = holes.hear(PIECE_MS);
      const counting = settle({ samples, rate, ms: PIECE_MS, delay });
      if (!counting) continue;
      expect([passed, counting.length * PIECE_MS]).toEqual([heldMs, countingMs]);
      return;
    }
  expect.fail("It is held back for good");
});
