import { expect, it, vi } from "vitest";
import { wait } from "#/platform/scheduling/wait";
import { describe } from "./describe";
import { type Figures, judge } from "./judge";
import { hubs, pressers, rooms, talkers } from "./scenes";
import { gone, Ward } from "./Ward";
import { handsFree, labConversation, labDictation, labTurn, press } from "./ways";

const ways = {
  "hands-free": { create: handsFree, people: talkers },
  "turns and dictation": { create: press, people: pressers },
  "lab conversation": { create: labConversation, people: talkers },
  "lab turn": { create: labTurn, people: pressers },
  "lab dictation": { create: labDictation, people: pressers },
};

/** By default each scene is played in every room with one of these hubs, and with every hub in one of these rooms. */
const goodHubs = Object.keys(hubs).slice(0, 2);
const plainRooms = ["silent", "a neighbour"];

const scenes = Object.entries(ways).flatMap(([way, { create, people }]) =>
  Object.entries(people).flatMap(([name, act], n) =>
    Object.entries(rooms).flatMap(([room, air], roomAt) =>
      Object.entries(hubs).map(([hub, habits], hubAt) => ({
        way,
        room,
        hub,
        people: name,
        showsRoom: goodHubs[(n + roomAt) % 2] === hub,
        showsHub: plainRooms[(n + hubAt) % 2] === room,
        play: () => play(new Ward(air, habits, create), act),
      })),
    ),
  ),
);
type Scene = (typeof scenes)[number];

/** Selects scenes by name, as in "hands-free;silent|alarms". */
const wanted: string[] = (process.env.WARD ?? "").split(";").filter(Boolean);

function isWanted({ way, room, hub, people, showsRoom, showsHub }: Scene): boolean {
  if (wanted.length === 0) return showsRoom || showsHub;
  const names = [way, room, hub, people];
  return wanted.every((part) => part.split("|").some((name) => names.includes(name)));
}

async function play(ward: Ward, act: (ward: Ward) => Promise<unknown>): Promise<Ward> {
  await ward.way.start();
  await act(ward).catch((error: unknown) => {
    if (error !== gone) throw error;
  });
  if (!ward.way.isTurn) await wait(4000);
  await ward.stop();
  ward.close();
  return ward;
}

const LEGEND = `
"!" misses its goal. Of the sentences said: lost or halved without a word, said over the phone's voice, to be said again,
and notices though all was well. In seconds: from the hub's request to the voice, the same while somebody speaks, until
people are heard again, and from the stop button to the text.`;

/** Titles and goals: the highest share of sentences, or the longest time in seconds for 95 % of them. */
const columns: [title: string, of: (figures: Figures) => number | number[], most: number][] = [
  ["said", ({ said }) => said, Infinity],
  ["lost", ({ lost }) => lost, 0],
  ["halved", ({ halved }) => halved, 0],
  ["over", ({ unheard }) => unheard, Infinity],
  ["again", ({ repeats }) => repeats, 0],
  ["false", ({ falseNotices }) => falseNotices, 0.005],
  ["voice", ({ voiceMs }) => voiceMs, 0.4],
  ["busy", ({ busyVoiceMs }) => busyVoiceMs, 10.4],
  ["heard", ({ againMs }) => againMs, 0.4],
  ["text", ({ textMs }) => textMs, 1],
];

function fill([, of, most]: (typeof columns)[number], all: Figures[]): string {
  const values = all.map(of);
  const times = values.filter((value) => typeof value !== "number").flat();
  if (times.length > 0) {
    const late = times.sort((a, b) => a - b)[Math.floor(times.length * 0.95)]!;
    const seconds = (late / 1000).toFixed(1);
    return seconds + (Number(seconds) > most ? "!" : " ");
  }
  if (typeof values[0] !== "number") return "– ";
  const sum = values.reduce<number>((total, value) => total + Number(value), 0);
  return sum + (sum > most * all.reduce((total, { said }) => total + said, 0) ? "!" : " ");
}

type Result = Scene & { figures: Figures };

function draw(results: Result[], name: "room" | "hub" | "people"): string[] {
  const nameOf = (scene: Scene) => `${scene.way}, ${scene[name]}`;
  return [...new Set(results.map(nameOf))].map((row) => {
    const own = results.flatMap((result) => (nameOf(result) === row ? [result.figures] : []));
    return row.padEnd(50) + columns.map((column) => fill(column, own).padStart(8)).join("");
  });
}

it("talks in a ward", { timeout: 3_600_000 }, async () => {
  vi.useFakeTimers();
  const results: Result[] = [];
  const chosen = scenes.filter(isWanted);
  expect(chosen, `Ways: ${Object.keys(ways).join(", ")}`).not.toHaveLength(0);
  const playing = (async () => {
    for (const [index, scene] of chosen.entries()) {
      // So that the neighbour begins at another moment of each conversation.
      await wait((index * 170) % 1000);
      const ward = await scene.play();
      results.push({ ...scene, figures: judge(ward) });
      if (chosen.length < 4) process.stdout.write(`\n${scene.people}\n${describe(ward)}\n`);
    }
  })();
  let isOver = false;
  void playing.finally(() => (isOver = true));
  while (!isOver) await vi.advanceTimersByTimeAsync(1000);
  await playing;
  vi.useRealTimers();
  const isSample = wanted.length === 0;
  const lines = [
    "".padEnd(50) + columns.map(([title]) => `${title} `.padStart(8)).join(""),
    ...draw(isSample ? results.filter(({ showsRoom }) => showsRoom) : results, "room"),
    ...draw(isSample ? results.filter(({ showsHub }) => showsHub) : results, "hub"),
    ...(isSample ? [] : draw(results, "people")),
  ];
  process.stdout.write(`\n${lines.join("\n")}\n${LEGEND}\n`);
});
