import Fuse from "fuse.js";
import { extraPhrases } from "../server/content/extraPhrases";
import { searchOnDevice, searchOnDeviceInTurns } from "../src/discovery/engine/searchOnDevice";
import { median, repeat } from "./figures";

const queries = [
  "pain",
  "stomch",
  "left sholder",
  "do you have pain in your knee",
  "swelling in your face when it is cold",
];

const settings = {
  includeScore: true,
  threshold: 0.3,
  distance: 500,
  keys: ["translations.text", "name"],
};

function timeOf(run: () => void): number {
  const start = performance.now();
  run();
  return performance.now() - start;
}

/** The longest time for which nothing else got its turn while `run` went on. */
async function longestStretch(run: () => Promise<unknown>): Promise<number> {
  let longest = 0;
  let last = performance.now();
  let isOver = false;
  const look = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    if (!isOver) setImmediate(look);
  };
  setImmediate(look);
  await run();
  isOver = true;
  await new Promise(setImmediate);
  return longest;
}

/** Beside a plain search with the package that the order of the results is taken from. */
export async function measureDeviceSearch(amount: number) {
  const phrases = extraPhrases(amount).map(({ id, text }) => ({
    sourceTranslation: { id, variants: [{ text }] },
  })) as Parameters<typeof searchOnDevice>[2] & object;
  const searchPlainly = (query: string) =>
    new Fuse(
      phrases.map(({ sourceTranslation: { id, variants } }) => ({ id, translations: variants })),
      settings,
    ).search(query);
  const first = await longestStretch(() => searchOnDeviceInTurns("pain", [], phrases));
  const runs = await repeat(5, async () =>
    repeat(queries.length, async (place) => {
      const query = queries[place]!;
      return {
        plain: timeOf(() => searchPlainly(query)),
        own: timeOf(() => searchOnDevice(query, [], phrases)),
        stretch: await longestStretch(() => searchOnDeviceInTurns(query, [], phrases)),
      };
    }),
  );
  const all = runs.flat();
  return {
    plain: median(all.map(({ plain }) => plain)),
    own: median(all.map(({ own }) => own)),
    stretch: median([first, ...all.map(({ stretch }) => stretch)]),
  };
}
