import { readFileSync, writeFileSync } from "node:fs";
import path from "node:path";
import { startTestServer } from "../server/testClient";
import {
  LONG_CONVERSATION,
  measureConversationTurns,
  measureLongConversation,
  watchConversation,
} from "./conversation";
import { countRightFirst, measureDeviceSearch } from "./deviceSearch";
import { type Figure, printTable } from "./figures";
import { watchFirstScreen } from "./firstScreen";
import { measureLabTurns } from "./lab";
import { measureModelCheck } from "./modelCheck";
import {
  measureChangedSetting,
  measureLanguageSwitch,
  measureScrolling,
  measureStart,
} from "./measurements";
import {
  measureFirstSound,
  measureListSearch,
  measurePhraseList,
  openPhraseList,
  watchSounds,
} from "./phrases";
import { allPhrasesAddress, prepareReturningUser } from "./returningUser";
import { measureSorting } from "./sorting";
import { measureSpokenTurns, measureTypedTurns, watchTurns } from "./turns";

const {
  WEB_ROOT = "dist/web",
  EMPTY_ROOT = "dist/empty",
  EMPTIEST_ROOT = "dist/emptiest",
  PHONE_ROOT = "dist/phone",
} = process.env;
const PHRASES = 5000;
const PLAYLISTS = 200;
const PHRASES_OF_16_MEGABYTES = 17_000;
const SEARCHED_PHRASES = 10_000;
const MODEL_MEGABYTES = 100;

const baselineFile = path.join(import.meta.dirname, "baseline.json");
const baseline = JSON.parse(readFileSync(baselineFile, "utf8")) as { firstLoadBytes: number };

const figures: Figure[] = [];
const kilobytes = (bytes: number) => `${Math.round(bytes / 1000)} kB`;

/** `npm run bench -- sound scrolling` runs only the named measurements. */
const wanted = process.argv.slice(2).filter((word) => !word.startsWith("--"));
const isWanted = (what: string) =>
  wanted.length === 0 || wanted.some((word) => new RegExp(`\\b${word}`, "i").test(what));

const unwanted: string[] = [];

async function measure<T>(what: string, run: () => Promise<T>, tell: (result: T) => Figure[]) {
  if (!isWanted(what)) unwanted.push(what);
  else await attempt(what, run, tell);
}

/** If a measurement fails, it reports the reason, and the others still run. */
async function attempt<T>(
  what: string,
  run: () => Promise<T>,
  tell: (result: T) => Figure[] = () => [],
) {
  console.log(`› ${what} …`);
  try {
    const result = await run();
    figures.push(...tell(result));
    return result;
  } catch (error) {
    const [reason = ""] = String(error instanceof Error ? error.message : error).split("\n");
    figures.push({ what, value: "not measured", details: reason });
    return undefined;
  }
}

function tellStart({ app, empty, emptiest, bytes }: Awaited<ReturnType<typeof measureStart>>) {
  if (process.argv.includes("--keep"))
    writeFileSync(baselineFile, `${JSON.stringify({ firstLoadBytes: Math.round(bytes) })}\n`);
  const growth = (bytes / baseline.firstLoadBytes - 1) * 100;
  return [
    {
      what: "Start of a returning user, against an almost empty app with the same packages",
      value: `${(app / empty).toFixed(2)} times`,
      goal: "2 times",
      details: `${Math.round(app)} ms against ${Math.round(empty)} ms`,
    },
    {
      what: "… with only those that the first screen needs",
      value: `${(app / emptiest).toFixed(2)} times`,
      details: `against ${Math.round(emptiest)} ms`,
    },
    {
      what: "First load, compressed",
      value: kilobytes(bytes),
      details: `${growth < 0 ? "" : "+"}${growth.toFixed(1)}% since ${kilobytes(baseline.firstLoadBytes)}`,
    },
  ];
}

const tellBlock = (what: string, goal: string) => (value: number) => [
  { what: `Blocked ${what}`, value: `${value.toFixed(1)} ms`, goal },
];

async function measureChangedSettingWith(phrases: number) {
  const user = await prepareReturningUser(WEB_ROOT, phrases);
  await watchFirstScreen(user.page);
  const blocked = await measureChangedSetting(user.page, user.origin);
  await user.leave();
  return { blocked, megabytes: Math.round(user.savedMegabytes) };
}

await measure(
  `A search on the device in ${SEARCHED_PHRASES} phrases`,
  () => measureDeviceSearch(SEARCHED_PHRASES),
  ({ plain, own, stretch }) => [
    {
      what: `A search on the device in ${SEARCHED_PHRASES} phrases, against plain fuse.js`,
      value: `${(own / plain).toFixed(2)} times`,
      goal: "0.2 times",
      details: `${own.toFixed(1)} ms against ${plain.toFixed(1)} ms`,
    },
    ...tellBlock("while the device searches", "16.7 ms")(stretch),
  ],
);
await measure(
  "Checking models",
  () => measureModelCheck(PHONE_ROOT, MODEL_MEGABYTES),
  tellBlock(`while ${MODEL_MEGABYTES} MB of a model are checked`, "16.7 ms"),
);
await measure(
  "A spoken turn in the lab",
  () => measureLabTurns(PHONE_ROOT),
  ({ online, offline }) => [
    {
      what: "From the end of a spoken turn in the lab to the first sound, less the hub's time",
      value: `${Math.round(online)} ms`,
      goal: "100 ms",
    },
    { what: "… on the device, with the browser's engine", value: `${Math.round(offline)} ms` },
  ],
);
await measure(
  "What a search on the device finds first",
  async () => countRightFirst(),
  ({ own, plain, all }) => [
    {
      what: "Typed queries that lead to the right phrase first",
      value: `${own} of ${all}`,
      goal: "9 of 10",
      details: `plain fuse.js: ${plain}`,
    },
  ],
);
const user = await attempt(`Saving ${PHRASES} phrases in four languages`, () =>
  prepareReturningUser(WEB_ROOT, PHRASES),
);
if (user) {
  const { page, origin, savedMegabytes, microphone } = user;
  const emptyApp = await startTestServer({ webRoot: EMPTY_ROOT });
  const emptiestApp = await startTestServer({ webRoot: EMPTIEST_ROOT });
  await watchFirstScreen(page);
  await measure(
    "Start of a returning user",
    () => measureStart(page, origin, emptyApp.origin, emptiestApp.origin),
    tellStart,
  );
  await emptyApp.close();
  await emptiestApp.close();
  await measure(
    "A changed setting",
    () => measureChangedSetting(page, origin),
    tellBlock(`by a changed setting, ${Math.round(savedMegabytes)} MB saved`, "5 ms"),
  );
  for (const [whose, address] of [
    ["app", "/app-language"],
    ["patient", "/target-language"],
  ] as const)
    await measure(
      `Scrolling the ${whose} languages`,
      () => measureScrolling(page, origin + address),
      tellBlock(`while the ${whose} languages scroll`, "16.7 ms"),
    );
  await measure(
    "Switching the patient language",
    () => measureLanguageSwitch(page, origin),
    ({ drawn, read }) => [
      {
        what: "From the answer to the phrases of another patient language",
        value: `${drawn.toFixed(1)} frames`,
        goal: "2 frames",
        details: `the browser alone needs ${read.toFixed(1)} to hand the answer over`,
      },
    ],
  );
  await watchSounds(page);
  const openPhrases = () => openPhraseList(page, origin + allPhrasesAddress);
  await measure(
    "The first sound of a phrase",
    () => openPhrases().then(() => measureFirstSound(page)),
    ({ plain, fetched, kept }) => [
      {
        what: "From the tap on a phrase to its first sound, when the device has it",
        value: `${Math.round(kept)} ms`,
        goal: "100 ms",
        details: `the browser alone needs ${Math.round(plain)} ms; fetched first: ${Math.round(fetched)} ms`,
      },
    ],
  );
  await measure(
    `Opening and scrolling ${PHRASES} phrases`,
    () => openPhrases().then(() => measurePhraseList(page)),
    ({ open, scroll }) => [
      ...tellBlock(`while one of ${PHRASES} phrases opens`, "16.7 ms")(open),
      ...tellBlock(`while ${PHRASES} phrases scroll`, "16.7 ms")(scroll),
    ],
  );
  await measure(
    `Typing over ${PHRASES} phrases`,
    () => openPhrases().then(() => measureListSearch(page)),
    tellBlock(`by a letter typed over ${PHRASES} phrases`, "16.7 ms"),
  );
  await measure(
    `Sorting ${PLAYLISTS} playlists`,
    () => measureSorting(page, origin, PLAYLISTS),
    tellBlock(`while a playlist is dragged through ${PLAYLISTS} others`, "16.7 ms"),
  );
  await watchTurns(page);
  const tellTurn = (ending: string, added: number, goal = "100 ms") => ({
    what: `From the end of a ${ending} turn to the first sound of its translation, less the server's time`,
    value: `${Math.round(added)} ms`,
    goal,
  });
  await measure(
    "A translated turn, typed",
    () => measureTypedTurns(page, origin),
    (added) => [tellTurn("typed", added)],
  );
  await measure(
    "A translated turn, spoken",
    () => measureSpokenTurns(page, origin, microphone),
    // The app waits 300 ms for a further text of the hub.
    ({ stopped, silent }) => [
      tellTurn("spoken", stopped, "400 ms"),
      { what: "… ended by silence", value: `${Math.round(silent)} ms`, goal: "400 ms" },
    ],
  );
  await watchConversation(page);
  await measure(
    "A conversation without hands",
    () => measureConversationTurns(page, origin),
    (added) => [
      {
        what: "From the hub's request to the first sound of a translation, less the server's time",
        value: `${Math.round(added)} ms`,
        goal: "100 ms",
      },
    ],
  );
  await measure(
    `A conversation of ${LONG_CONVERSATION} turns`,
    () => measureLongConversation(page, origin),
    ({ firstBlock, lastBlock, early, late }) => [
      ...tellBlock(`by a conversation's first turns`, "16.7 ms")(firstBlock),
      ...tellBlock(`by the last of its ${LONG_CONVERSATION} turns`, "16.7 ms")(lastBlock),
      {
        what: `Memory that a conversation of ${LONG_CONVERSATION} turns adds`,
        value: `${(late - early).toFixed(1)} MB`,
        details: `${early.toFixed(1)} MB after its first turns`,
      },
    ],
  );
  await user.leave();
}
await measure(
  "A changed setting beside much more content",
  () => measureChangedSettingWith(PHRASES_OF_16_MEGABYTES),
  ({ blocked, megabytes }) =>
    tellBlock(`by a changed setting, ${megabytes} MB saved`, "5 ms")(blocked),
);

if (figures.length === 0) {
  const names = unwanted.map((what) => `  ${what}`).join("\n");
  console.error(`\nNothing is called "${wanted.join(" ")}". There are:\n${names}`);
  process.exit(1);
}
printTable(figures);
process.exit();
