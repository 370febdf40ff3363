import { wait } from "#/platform/scheduling/wait";
import { PERSON, speechMs } from "#/testing/ScriptedRoom";
import type { HubHabits } from "./HubHabits";
import type { Air, Ward } from "./Ward";

const SOFT = 60;
const LOUD = 3 * PERSON;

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

const prompt: HubHabits = { finalMs: 100 };
/** The rooms are compared with the first two, which are good hubs. */
export const hubs: Record<string, HubHabits> = {
  "texts after 0.1 s": prompt,
  "after 0.8 s": { finalMs: 800 },
  "after 1.5 s": { finalMs: 1500 },
  "after 4 s": { finalMs: 4000 },
  "after 0.8 s, few partial ones": { finalMs: 800, partialWords: 3 },
  "after 0.8 s, no partial ones": { finalMs: 800, partialWords: Infinity },
  "after 4 s, no partial ones": { finalMs: 4000, partialWords: Infinity },
  "recognizes 0.3 s later": { ...prompt, lagMs: 300 },
  "ends at commas": { ...prompt, clauseWords: 3 },
  "answers after 4 s": { ...prompt, answerMs: 4000 },
  "late voice": { ...prompt, playback: "late" },
  "refuses the voice": { ...prompt, playback: "refused" },
  "no voice": { ...prompt, playback: "missing" },
  "line cut for 2 s": { ...prompt, outage: { ms: 2000, kind: "cut" } },
  "stalls 6 s": { ...prompt, outage: { ms: 6000, kind: "both" } },
  "stalls 9 s": { ...prompt, outage: { ms: 9000, kind: "both" } },
  "stalls 60 s": { ...prompt, outage: { ms: 60_000, kind: "both" } },
  "stalls 9 s, up": { ...prompt, outage: { ms: 9000, kind: "up" } },
  "stalls 9 s, down": { ...prompt, outage: { ms: 9000, kind: "down" } },
};

type Play = (ward: Ward) => Promise<unknown>;
type People = Record<string, Play>;

const forEach = (times: number[], create: (ms: number) => [name: string, play: Play]): People =>
  Object.fromEntries(times.map(create));

const repeat = (play: Play) => async (ward: Ward) => {
  for (let round = 0; round < 3; round += 1) await play(ward);
};

/** Waits until people are heard, thinks for a second, and speaks. */
async function speakInTurn(ward: Ward, length: number[], how = {}, since = Date.now()) {
  await ward.whenHeard(since);
  await wait(1000);
  await ward.say(length, how);
}

const talk = (lines: number[][], level?: number) => async (ward: Ward) => {
  let since = 0;
  for (const [n, line] of lines.entries()) {
    await speakInTurn(ward, line, { speaker: n % 2, level }, since);
    since = await ward.whenSpoken();
  }
};

const answer = (ms: number) =>
  repeat(async (ward) => {
    await talk([[1500]])(ward);
    await wait(ms);
    await ward.say([900], { speaker: 1, isPatient: ms >= 300 });
    await ward.whenSpoken();
  });

/** Adds a second sentence after a pause. */
const add = (getPause: (ward: Ward) => number) =>
  repeat(async (ward) => {
    await speakInTurn(ward, [1500]);
    await wait(getPause(ward));
    await ward.say([1500], { isPatient: false });
    await ward.whenSpoken();
  });

/** Says "No, it hurts", beginning `ms` before the end of the playback. */
const cutIn = (ms: number) =>
  repeat(async (ward) => {
    const { spoken } = ward.room;
    const findVoice = () => spoken.findLast(({ what }) => what.startsWith("<"));
    await speakInTurn(ward, [1500]);
    const before = findVoice();
    await ward.until(() => findVoice() !== before, 10_000);
    await wait(speechMs(findVoice()?.what ?? "") - ms);
    await ward.say([300, 200, 900], { speaker: 1, isPatient: false });
    await ward.whenSpoken();
  });

/** Something happens while the patient speaks. */
const meanwhile =
  (happen: (ward: Ward) => unknown, level = PERSON): Play =>
  async (ward) => {
    await talk([[1500]])(ward);
    await ward.whenHeard(Date.now());
    await wait(1000);
    void wait(1300).then(() => happen(ward));
    await ward.say([3000], { speaker: 1, level, isPatient: false });
    await ward.whenSpoken();
  };

/** People in conversations. */
export const talkers: People = {
  calm: talk([[1500], [1200], [2400], [600]]),
  "one word": talk([[1500], [200], [1500], [300]]),
  "pauses within": talk([
    [900, 300, 900],
    [900, 700, 900],
    [1200, 1200, 900],
    [900, 1500, 600],
  ]),
  ...forEach([3, 8], (s) => [`goes on for ${s} s`, talk([[1500, 1200, 1000 * s], [900]])]),
  "20 s long": talk([[20_000]]),
  softly: talk([[1500], [1200], [2400]], SOFT),
  loudly: talk([[1500], [1200], [2400]], LOUD),
  ...forEach([0, 60, 300, 500, 1500], (ms) => [`answers after ${ms} ms`, answer(ms)]),
  "adds a sentence after 1.2 s": add(() => 1200),
  ...forEach([100, 200, 300, 500], (ms) => [
    `adds one ${ms} ms before the voice`,
    add(({ way }) => way.pauseMs! - ms),
  ]),
  ...forEach([100, 250, 400, 600], (ms) => [`cuts in ${ms} ms early`, cutIn(ms)]),
  "two at once": async (ward) => {
    const first = speakInTurn(ward, [1800]);
    await ward.until(() => ward.sentences.length > 0, 30_000);
    await wait(1200);
    await ward.say([1500], { speaker: 1, isPatient: false });
    await first;
    await ward.whenSpoken();
  },
  "a discard, and another try": async (ward) => {
    await meanwhile(({ way }) => way.discard?.())(ward);
    // The discarded sentence isn't expected any more.
    if (ward.way.discard) ward.sentences.pop();
    await speakInTurn(ward, [1200], { speaker: 1 });
    await ward.whenSpoken();
  },
  "a replay meanwhile": meanwhile(({ way }) => way.replay?.()),
  "a replay, softly": meanwhile(({ way }) => way.replay?.(), SOFT),
  "another microphone": meanwhile(({ room }) => room.interruptMicrophone()),
  "a hole of 0.3 s": meanwhile(({ room }) => room.loseSound(300)),
  "three short, then stop": async (ward) => {
    await ward.whenHeard();
    await wait(1000);
    for (const ms of [900, 600, 300]) {
      await ward.say([ms], { isPatient: false });
      await wait(400);
    }
    // After the button they are translated, but not played.
    ward.wantsVoices = false;
    await ward.stop();
  },
};

const say =
  (lines: number[], gapMs: number, how = {}): Play =>
  async (ward) => {
    await wait(1000);
    for (const ms of lines) {
      await ward.say([ms], how);
      await wait(ms === lines.at(-1) ? 300 : gapMs);
    }
  };

const during =
  (happen: (ward: Ward) => unknown): Play =>
  async (ward) => {
    void wait(3400).then(() => happen(ward));
    await say([1200, 2400], 600, { isPatient: false })(ward);
  };

/** People in single turns. */
export const pressers: People = {
  "one sentence": say([1500], 0),
  "one word": say([300], 0),
  ...forEach([400, 600, 800], (ms) => [`two, the last ${ms} ms`, say([1800, ms], 550)]),
  "two, 1 s apart": say([1800, 600], 1000),
  ...forEach([400, 600, 800], (ms) => [`three, the last ${ms} ms`, say([900, 700, ms], 550)]),
  "three, 1 s apart": say([900, 700, 600], 1000),
  "four short": say([900, 700, 500, 600], 600),
  "20 s long": say([20_000], 0),
  "thinks for 3 s": async (ward) => {
    await wait(2000);
    await say([1500, 900], 3000)(ward);
  },
  "waits before the button": async (ward) => {
    await say([1500, 900], 600)(ward);
    await wait(1200);
  },
  softly: say([1800, 600], 550, { level: SOFT }),
  loudly: say([1800, 600], 550, { level: LOUD }),
  "another microphone": during(({ room }) => room.interruptMicrophone()),
  "a hole of 0.3 s": during(({ room }) => room.loseSound(300)),
};
