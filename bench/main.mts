import { readFileSync, writeFileSync } from "node:fs";
import path from "node:path";
import { startTestServer } from "../server/testClient";
import { type Figure, printTable } from "./figures";
import { watchFirstScreen } from "./firstScreen";
import {
  measureChangedSetting,
  measureLanguageSwitch,
  measureScrolling,
  measureStart,
} from "./measurements";
import { prepareReturningUser } from "./returningUser";

const { WEB_ROOT = "dist/web", EMPTY_ROOT = "dist/empty" } = process.env;
const PHRASES = 5000;
const PHRASES_OF_16_MEGABYTES = 17_000;

const baselineFile = path.join(import.meta.dirname, "baseline.json");
const baseline = JSON.parse(readFileSync(baselineFile, "utf8")) as { firstLoadBytes: number };

const figures: Figure[] = [];
const say = (sentence: string) => console.log(`› ${sentence}`);
const ms = (value: number) => `${value.toFixed(1)} ms`;
const kilobytes = (bytes: number) => `${Math.round(bytes / 1000)} kB`;

/** A figure that can't be had says why, and the others follow. */
async function measure<T>(what: string, run: () => Promise<T>, tell: (result: T) => Figure[]) {
  say(`${what} …`);
  try {
    figures.push(...tell(await run()));
  } catch (error) {
    const [reason = ""] = String(error instanceof Error ? error.message : error).split("\n");
    figures.push({ what, value: "not measured", details: reason });
  }
}

const emptyApp = await startTestServer({ webRoot: EMPTY_ROOT });
say(`Saving ${PHRASES} phrases in four languages …`);
const user = await prepareReturningUser(WEB_ROOT, PHRASES);
const { page, origin } = user;
await watchFirstScreen(page);

await measure(
  "Start of a returning user",
  () => measureStart(page, origin, emptyApp.origin),
  ({ ratio, app, empty, bytes }) => {
    if (process.argv.includes("--keep"))
      writeFileSync(baselineFile, `${JSON.stringify({ firstLoadBytes: Math.round(bytes) })}\n`);
    const growth = (bytes / baseline.firstLoadBytes - 1) * 100;
    return [
      {
        what: "Start of a returning user, against an almost empty app",
        value: `${ratio.toFixed(2)} times`,
        goal: "1.5 times",
        details: `${Math.round(app)} ms against ${Math.round(empty)} ms`,
      },
      {
        what: "First load, compressed",
        value: kilobytes(bytes),
        details: `${growth < 0 ? "" : "+"}${growth.toFixed(1)}% since ${kilobytes(baseline.firstLoadBytes)}`,
      },
    ];
  },
);

const blockedBySetting = (megabytes: number) => (value: number) => [
  {
    what: `Blocked by a changed setting, ${Math.round(megabytes)} MB saved`,
    value: ms(value),
    goal: "5 ms",
  },
];
await measure(
  "A changed setting",
  () => measureChangedSetting(page, origin),
  blockedBySetting(user.savedMegabytes),
);

for (const [what, address] of [
  ["the app languages", "/app-language"],
  ["the patient languages", "/target-language"],
] as const) {
  await measure(
    `Scrolling ${what}`,
    () => measureScrolling(page, origin + address),
    (value) => [{ what: `Blocked while ${what} scroll`, value: ms(value), goal: "16.7 ms" }],
  );
}

await measure(
  "Switching the patient language",
  () => measureLanguageSwitch(page),
  (frames) => [
    {
      what: "From the answer to the phrases of another patient language",
      value: `${frames.toFixed(1)} frames`,
      goal: "2 frames",
    },
  ],
);
await user.leave();

await measure(
  "A changed setting beside much more content",
  async () => {
    const collector = await prepareReturningUser(WEB_ROOT, PHRASES_OF_16_MEGABYTES);
    await watchFirstScreen(collector.page);
    const value = await measureChangedSetting(collector.page, collector.origin);
    await collector.leave();
    return { value, megabytes: collector.savedMegabytes };
  },
  ({ value, megabytes }) => blockedBySetting(megabytes)(value),
);
await emptyApp.close();

printTable(figures);
