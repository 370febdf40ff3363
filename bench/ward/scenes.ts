import { wait } from "#/platform/scheduling/wait";
import type { HubKind } from "./hubs";
import { speechMs } from "#/testing/ScriptedRoom";
import type { Air, HandsFree, Press, Ward } from "./ways";

export const rooms: Record<string, Air> = {
  silent: {},
  "a hum": { hum: 170 },
  "a neighbour": { neighbour: "unwritten" },
  "a neighbour, written down": { neighbour: "written" },
  ...Object.fromEntries(
    [15, 22, 25, 28, 35].map((phoneDb) => [`phone ${phoneDb} dB`, { phoneDb }]),
  ),
  "phone 22 dB, 0.3 s late": { phoneDb: 22, phoneDelayMs: 300 },
  alarms: { alarms: true },
};

const prompt: HubKind = { finalMs: 100 };
export const hubs: Record<string, HubKind> = {
  "texts after 0.1 s": prompt,
  "after 0.8 s": { finalMs: 800 },
  "after 1.5 s": { finalMs: 1500 },
  "after 0.8 s, no partial ones": { finalMs: 800, hasNoPartials: true },
  "after 4 s, no partial ones": { finalMs: 4000, hasNoPartials: true },
  "ends at commas": { finalMs: 100, clauseWords: 3 },
  "late request": { ...prompt, playback: "late" },
  "refuses the voice": { ...prompt, playback: "refused" },
  "never asks": { ...prompt, playback: "missing" },
  "line cut for 2 s": { ...prompt, outage: { ms: 2000, kind: "cut" } },
  ...Object.fromEntries(
    [6, 9, 60].map((s) => [`stalls ${s} s`, { ...prompt, outage: { ms: s * 1000, kind: "both" } }]),
  ),
  "stalls 9 s, up": { ...prompt, outage: { ms: 9000, kind: "up" } },
  "stalls 9 s, down": { ...prompt, outage: { ms: 9000, kind: "down" } },
};

type People<Way extends Ward> = Record<string, (ward: Way) => Promise<void>>;

/** Each waits until people are heard, thinks for a second, and speaks. */
const talk =
  (lines: number[][], level?: number) =>
  async (ward: HandsFree): Promise<void> => {
    let since = 0;
    for (const [n, line] of lines.entries()) {
      await ward.whenHeard(since);
      await wait(1000);
      await ward.say(line, { side: n % 2, level });
      since = (await ward.whenSpoken()) ?? 0;
    }
  };

const answer = (ms: number) => async (ward: HandsFree) => {
  for (let round = 0; round < 3; round += 1) {
    await talk([[1500]])(ward);
    await wait(ms);
    await ward.say([900], { side: 1, isPatient: ms >= 300 });
    await ward.whenSpoken();
  }
};

/** With the quiet that the app asks for, a hub ends a sentence, and after as much again has it spoken. */
const QUIET_MS = 950;

/** Goes on with another sentence, so long after the first. */
const add = (getPause: (ward: HandsFree) => number) => async (ward: HandsFree) => {
  for (let round = 0; round < 3; round += 1) {
    await ward.whenHeard(Date.now());
    await wait(1000);
    await ward.say([1500]);
    await wait(getPause(ward));
    await ward.say([1500], { isPatient: false });
    await ward.whenSpoken();
  }
};

/** "No, it hurts", begun so long before the phone has finished. */
const cutIn = (ms: number) => async (ward: HandsFree) => {
  const { voices } = ward.record;
  for (let round = 0; round < 3; round += 1) {
    await ward.whenHeard(Date.now());
    await wait(1000);
    const before = voices.length;
    await ward.say([1500]);
    await ward.until(() => voices.length > before, 10_000);
    await wait(speechMs(voices.at(-1)?.text ?? "") - ms);
    await ward.say([300, 200, 900], { side: 1, isPatient: false });
    await ward.whenSpoken();
  }
};

/** Something happens while the patient speaks. */
const interrupt = (level: number, act: (ward: HandsFree) => Promise<unknown>) => {
  return async (ward: HandsFree) => {
    await talk([[1500]])(ward);
    await ward.whenHeard(Date.now());
    await wait(1000);
    const saying = ward.say([3000], { side: 1, level, isPatient: false });
    await wait(1300);
    await act(ward);
    await saying;
    await ward.whenSpoken();
  };
};

export const talkers: People<HandsFree> = {
  calm: talk([[1500], [1200], [2400], [600]]),
  "one word": talk([[1500], [200], [1500], [300]]),
  "pauses within": talk([
    [900, 300, 900],
    [900, 700, 900],
    [1200, 1200, 900],
    [900, 1500, 600],
  ]),
  "goes on for 3 s": talk([
    [1500, 1200, 3000],
    [900, 1200, 3000],
  ]),
  "goes on for 8 s": talk([
    [1500, 1200, 8000],
    [900, 1200, 8000],
  ]),
  "20 s long": talk([[20_000]]),
  softly: talk([[1500], [1200], [2400]], 60),
  ...Object.fromEntries(
    [0, 60, 300, 500, 1500].map((ms) => [`answers after ${ms} ms`, answer(ms)]),
  ),
  "adds a sentence after 1.2 s": add(() => 1200),
  ...Object.fromEntries(
    [100, 200, 300, 500].map((ms) => [
      `adds one ${ms} ms before the voice`,
      add(({ kind: { finalMs } }) => finalMs + 2 * QUIET_MS - ms),
    ]),
  ),
  ...Object.fromEntries([100, 250, 400, 600].map((ms) => [`cuts in ${ms} ms early`, cutIn(ms)])),
  "two at once": async (ward) => {
    await ward.whenHeard();
    await wait(1000);
    const saying = ward.say([1800]);
    await wait(1200);
    await ward.say([1500], { side: 1, isPatient: false });
    await saying;
    await ward.whenSpoken();
  },
  "a replay meanwhile": interrupt(1440, (ward) =>
    ward.talk.replay(ward.talk.state.get().turns[0]?.id ?? ""),
  ),
  "a replay, softly": interrupt(60, (ward) =>
    ward.talk.replay(ward.talk.state.get().turns[0]?.id ?? ""),
  ),
  "another microphone": interrupt(1440, async (ward) => ward.room.interruptMicrophone()),
  "three short, then stop": async (ward) => {
    await ward.whenHeard();
    await wait(1000);
    for (const ms of [900, 600, 300]) {
      await ward.say([ms]);
      await wait(400);
    }
    // What was said before is written down and translated, but not spoken any more.
    ward.record.wantsVoices = false;
    await ward.talk.stop();
  },
};

const press =
  (lines: number[], gapMs: number, level?: number) =>
  async (ward: Press): Promise<void> => {
    await wait(1000);
    for (const ms of lines) {
      await ward.say([ms], { level });
      await wait(ms === lines.at(-1) ? 300 : gapMs);
    }
  };

const listOf = <T>(all: T[], describe: (one: T) => [string, (ward: Press) => Promise<void>]) =>
  Object.fromEntries(all.map(describe));

export const pressers: People<Press> = {
  "one sentence": press([1500], 0),
  "one word": press([300], 0),
  ...listOf([400, 600, 800], (ms) => [`two, the last ${ms} ms`, press([1800, ms], 550)]),
  "two, 1 s apart": press([1800, 600], 1000),
  ...listOf([400, 600, 800], (ms) => [`three, the last ${ms} ms`, press([900, 700, ms], 550)]),
  "three, 1 s apart": press([900, 700, 600], 1000),
  "four short": press([900, 700, 500, 600], 600),
  "20 s long": press([20_000], 0),
  softly: press([1800, 600], 550, 60),
};
