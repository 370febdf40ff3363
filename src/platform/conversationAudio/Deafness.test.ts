import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#/platform/scheduling/clock";
import { Deafness } from "./Deafness";

/** 40 ms of a room with or without speech, or of the phone's own sound, in which somebody may speak too. */
const sounds: Record<string, { level: number; isOwn?: boolean }> = {
  ".": { level: 20 },
  n: { level: 400 },
  _: { level: 0 },
  x: { level: 1500 },
  o: { level: 20, isOwn: true },
  O: { level: 1500, isOwn: true },
  N: { level: 400, isOwn: true },
};

let deafness: Deafness;
beforeEach(() => {
  vi.useFakeTimers();
  deafness = new Deafness({ clock, getPauseMs: () => 300, onChange: () => {} });
});
afterEach(() => vi.useRealTimers());

/** Between the brackets the app is deaf. At "!" somebody is understood. Gives what counts. */
function listen(scene: string): string {
  let [heard, isDeaf] = ["", false];
  for (const sign of scene) {
    const sound = sounds[sign];
    if (sign === "[") {
      isDeaf = true;
      deafness.begin();
    } else if (sign === "]") {
      isDeaf = false;
      deafness.end();
    } else if (sign === "!") deafness.settle();
    else if (isDeaf) deafness.overhear(40, sound!.level, !!sound!.isOwn);
    else if (deafness.hear(40, sound!.level)) heard += sign;
  }
  return heard;
}
const noise = "n".repeat(100);
/** Of the phone, from whose middle on somebody speaks beside it. */
const interruptedVoice = `${"o".repeat(18)}OOOOOOOOooo`;

it.each([
  ["who waits for the end", "xxx........[ooooOOOO....]...xxx", "xxx...........xxx", false],
  [
    "nobody who was speaking at the end, up to their pause",
    "..[OOOOOOxx]xxx.........xx",
    "....xx",
    true,
  ],
  [
    "no half of a sentence with a short pause at the end",
    "..[OOOOOOxxx..]..xxx.........xx",
    "....xx",
    true,
  ],
  ["who speaks a while after a click", "..[OOOO..x]..........xx", ".....xx", false],
  ["who speaks first in a noisy ward", "[__OOOOnnn]nnnnnnnnxx", "nnnnnnnnxx", false],
  ["who speaks in a noisy ward", `${noise}[${noise}]nnxx`, `${noise}nnxx`, false],
])("hears %s", (_case, scene, heard, isMissed) => {
  expect([listen(scene), deafness.isMissed]).toEqual([heard, isMissed]);
});

it.each([
  ["cut off when it begins", "xxxx[OOOO........]", true],
  ["speaking while the phone is silent", "..[OOO..xxx.........OOO..........]", true],
  ["speaking beside a phone that isn't heard", "[ooooo.].[oooOOOOOooooo..........]", true],
  [
    "speaking beside it for the second time",
    `[ooooo.].[${interruptedVoice}........]!.[${interruptedVoice}........]`,
    true,
  ],
  ["speaking beside it in a noisy ward", `${noise}[NNNNNnn]nn[NNNOOOOONNNNNnnnnnnnn]`, true],
  [
    "speaking beside a phone that hears itself, as nobody can tell",
    "[OOOOO.].[oooOOOOOooooo.......]",
    false,
  ],
])("tells of who was %s", (_case, scene, isMissed) => {
  listen(scene);
  expect(deafness.isMissed).toBe(isMissed);
});

it("says when somebody is cut off, and lets who wants to speak wait for a pause, but not for long", async () => {
  const speak = vi.fn();
  listen("..xxxx..");
  void deafness.whenPause().then(speak);
  listen("xxx.....");
  await vi.advanceTimersByTimeAsync(0);
  expect(speak).not.toHaveBeenCalled();
  listen("...");
  await vi.advanceTimersByTimeAsync(0);
  expect([speak.mock.calls.length, deafness.begin()]).toEqual([1, false]);
  deafness.end();

  listen("xxxx");
  void deafness.whenPause().then(speak);
  await vi.advanceTimersByTimeAsync(5000);
  expect([speak.mock.calls.length, deafness.begin()]).toEqual([2, true]);
});

it("keeps nobody unheard for long where it never falls silent", () => {
  const restless = "xxxx.....".repeat(20);
  expect(listen(`[xxx]${restless}`).length).toBeGreaterThan(0.2 * restless.length);
});
