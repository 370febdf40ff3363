import Fuse from "fuse.js";
import { extraPhrases } from "../server/content/extraPhrases";
import { phrases as samples, type Wording } from "../server/content/phrases";
import {
  searchOnDevice,
  searchOnDeviceInTurns,
} from "../src/discovery/searchEngine/searchOnDevice";
import { median, repeat } from "./figures";
import { typedQueries } from "./typedQueries";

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

/** The longest time for which `run` blocked the thread. */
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

type Phrases = Parameters<typeof searchOnDevice>[2] & object;

const toPhrases = (texts: { id: number; text: string }[]) =>
  texts.map(({ id, text }) => ({ sourceTranslation: { id, variants: [{ text }] } })) as Phrases;

const textOf = (wording: Wording) =>
  typeof wording === "string" ? wording : (wording.N ?? wording.M ?? wording.F ?? "");

const kept = new Map<string, Phrases>();

/** The sample phrases of a language. English has ten thousand more. */
export function searchedPhrases(culture: string): Phrases {
  const phrases =
    kept.get(culture) ??
    toPhrases([
      ...samples.flatMap(({ id, texts }) =>
        texts[culture] ? [{ id, text: textOf(texts[culture]) }] : [],
      ),
      ...(culture === "en-US" ? extraPhrases(10_000) : []),
    ]);
  kept.set(culture, phrases);
  return phrases;
}

const plainRecords = (phrases: Phrases) =>
  phrases.map(({ sourceTranslation: { id, variants } }) => ({ id, translations: variants }));

/** How many of the typed queries find the right phrase first, in the app's search and in a plain one. */
export function countRightFirst() {
  let own = 0;
  let plain = 0;
  for (const [culture, query, wanted] of typedQueries) {
    const phrases = searchedPhrases(culture);
    const [best] = [...searchOnDevice(query, [], phrases).results.phrases].sort(
      ([, one], [, other]) => one - other,
    );
    const first = phrases.find(({ sourceTranslation }) => sourceTranslation.id === best?.[0]);
    if (wanted.test(first?.sourceTranslation.variants[0]?.text ?? "")) own += 1;
    const [found] = new Fuse(plainRecords(phrases), settings).search(query);
    if (wanted.test(found?.item.translations[0]?.text ?? "")) plain += 1;
  }
  return { own, plain, all: typedQueries.length };
}

/** Compares the app's search with a package for fuzzy search. */
export async function measureDeviceSearch(amount: number) {
  const phrases = toPhrases(extraPhrases(amount));
  const content = { contentGroups: [], phrases };
  const searchPlainly = (query: string) => new Fuse(plainRecords(phrases), settings).search(query);
  const first = await longestStretch(() => searchOnDeviceInTurns("pain", content));
  const runs = await repeat(5, async () =>
    repeat(queries.length, async (place) => {
      const query = queries[place]!;
      return {
        plain: timeOf(() => searchPlainly(query)),
        own: timeOf(() => searchOnDevice(query, [], phrases)),
        stretch: await longestStretch(() => searchOnDeviceInTurns(query, content)),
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
