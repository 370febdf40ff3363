import { expect, it, vi } from "vitest";
import { wait } from "#/platform/scheduling/wait";
import { describe, type Figures, judge } from "./judge";
import { hubs, pressers, rooms, talkers } from "./scenes";
import { gone, HandsFree, Press, type Ward } from "./ways";

interface Scene {
  way: string;
  room: string;
  hub: string;
  people: string;
  play(): Promise<Ward>;
}

/** Names that a scene must have, such as "hands-free;silent|alarms". */
const wanted: string[] = (process.env.WARD ?? "").split(";").filter(Boolean);
/** Rooms are compared with good hubs, and hubs in two rooms. */
const hasGoodHub = ({ hub }: Scene) => Object.keys(hubs).indexOf(hub) < 2;
const isPlainRoom = ({ room }: Scene) => room === "silent" || room === "a neighbour";

function cast<Way extends HandsFree | Press>(
  way: string,
  create: (...world: ConstructorParameters<typeof Ward>) => Way,
  people: Record<string, (ward: Way) => Promise<void>>,
): Scene[] {
  const play = async (ward: Way, act: (ward: Way) => Promise<void>) => {
    await ward.begin();
    await act(ward).catch((error) => {
      if (error !== gone) throw error;
    });
    await ward.end();
    return ward;
  };
  return Object.entries(people).flatMap(([name, act]) =>
    Object.entries(rooms).flatMap(([room, air]) =>
      Object.entries(hubs).map(([hub, kind]) => ({
        way,
        room,
        hub,
        people: name,
        play: () => play(create(air, kind), act),
      })),
    ),
  );
}

const scenes = [
  ...cast("hands-free", (...world) => new HandsFree(...world), talkers),
  ...cast("a press", (...world) => new Press(...world), pressers),
].filter((scene) => {
  const names = [scene.way, scene.room, scene.hub, scene.people];
  const isNamed = wanted.every((part) => part.split("|").some((name) => names.includes(name)));
  return isNamed && (wanted.length > 0 || hasGoodHub(scene) || isPlainRoom(scene));
});

/** Titles, and the most that is good: of all sentences, or in seconds for all but one in twenty. */
const columns: [string, (figures: Figures) => number | number[], most: number][] = [
  ["said", ({ said }) => said, Infinity],
  ["lost", ({ lost }) => lost, 0],
  ["halved", ({ halved }) => halved, 0],
  ["over", ({ unheard }) => unheard, Infinity],
  ["again", ({ repeats }) => repeats, 0.005],
  ["false", ({ falseNotices }) => falseNotices, 0.005],
  ["voice", ({ voiceMs }) => voiceMs, 0.4],
  ["busy", ({ busyVoiceMs }) => busyVoiceMs, 10.4],
  ["heard", ({ againMs }) => againMs, 0.3],
  ["text", ({ textMs }) => textMs, 1],
];

function fill([, of, most]: (typeof columns)[number], all: Figures[]): string {
  const values = all.map(of);
  const times = values.filter((value) => typeof value !== "number").flat();
  if (times.length > 0) {
    const seconds = times.sort((a, b) => a - b)[Math.floor(times.length * 0.95)]! / 1000;
    return seconds.toFixed(1) + (Number(seconds.toFixed(1)) > most ? "!" : " ");
  }
  if (typeof values[0] !== "number") return "– ";
  const sum = values.reduce<number>((total, value) => total + Number(value), 0);
  return sum + (sum > most * all.reduce((total, { said }) => total + said, 0) ? "!" : " ");
}

function draw(title: string, results: [Scene, Figures][], nameOf: (scene: Scene) => string) {
  const rows = [...new Set(results.map(([scene]) => nameOf(scene)))].map((name) => {
    const own = results.flatMap(([scene, figures]) => (nameOf(scene) === name ? [figures] : []));
    return [name, ...columns.map((column) => fill(column, own))];
  });
  return [[title, ...columns.map(([name]) => `${name} `)], ...rows]
    .map(([name, ...cells]) => name!.padEnd(42) + cells.map((cell) => cell.padStart(8)).join(""))
    .join("\n");
}

it("talks in a ward", { timeout: 3_600_000 }, async () => {
  vi.useFakeTimers();
  const results: [Scene, Figures][] = [];
  const left = [...scenes.entries()];
  // A few at a time: each tick looks through all their timers.
  const players = Array.from({ length: 4 }, async () => {
    for (let next = left.shift(); next; next = left.shift()) {
      const [index, scene] = next;
      // No two meet their neighbour at the same moment.
      await wait((index * 170) % 1000);
      const ward = await scene.play();
      results.push([scene, judge(ward)]);
      if (scenes.length < 4) process.stdout.write(`\n${scene.people}\n${describe(ward)}\n`);
    }
  });
  let isOver = false;
  const all = Promise.all(players).finally(() => (isOver = true));
  while (!isOver) await vi.advanceTimersByTimeAsync(20);
  await all;
  vi.useRealTimers();
  const only = (isMeant: (scene: Scene) => boolean) =>
    wanted.length > 0 ? results : results.filter(([scene]) => isMeant(scene));
  const tables = [
    draw("room", only(hasGoodHub), ({ way, room }) => `${way}, ${room}`),
    draw("hub", only(isPlainRoom), ({ way, hub }) => `${way}, ${hub}`),
    draw("people", only(hasGoodHub), ({ way, people }) => `${way}, ${people}`),
  ];
  process.stdout.write(`\n${tables.join("\n\n")}\n\n"!" misses its goal.\n`);
  expect(results).toHaveLength(scenes.length);
});
