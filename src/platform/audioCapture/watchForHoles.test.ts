import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { watchForHoles } from "./watchForHoles";

const PIECE_MS = 20;
const onHole = vi.fn();
let holes: ReturnType<typeof watchForHoles>;

beforeEach(() => {
  vi.useFakeTimers();
  onHole.mockClear();
  holes = watchForHoles(1000, onHole);
});
afterEach(() => vi.useRealTimers());

/** `share`: how much of the time the sound seems to last. */
function hear(ms: number, share = 1): void {
  for (let at = 0; at < ms; at += PIECE_MS) {
    vi.advanceTimersByTime(PIECE_MS);
    holes.hear(PIECE_MS * share);
  }
}

it.each<[string, () => void]>([
  ["goes over to another", () => (vi.advanceTimersByTime(150), hear(1000))],
  ["is understood at a wrong rate", () => hear(2000, 1 / 3)],
  ["falls silent for good", () => vi.advanceTimersByTime(1000)],
])("notices a microphone that %s", (_case, happen) => {
  hear(5000);
  expect(onHole).not.toHaveBeenCalled();
  happen();
  expect(onHole).toHaveBeenCalledTimes(1);
});

it("lets a phone set itself up, and a busy app take what it was given all at once", () => {
  hear(200);
  vi.advanceTimersByTime(200);
  hear(5000);
  vi.advanceTimersByTime(600);
  holes.hear(600);
  hear(5000);
  const findHole = holes.end();
  vi.advanceTimersByTime(100);
  findHole();
  expect(onHole).not.toHaveBeenCalled();
});

it("finds a hole just before the end, but not in what was still on its way", () => {
  hear(5000);
  vi.advanceTimersByTime(300);
  hear(100);
  const findHole = holes.end();
  vi.advanceTimersByTime(50);
  expect(onHole).not.toHaveBeenCalled();
  findHole();
  expect(onHole).toHaveBeenCalledTimes(1);
});
