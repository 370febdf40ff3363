/*
 * Checks the on-device search against Fuse, which serves as the yardstick: for fixed queries and
 * generated misspellings both must find the same ids with equal scores. The same texts are shaped
 * twice, as phrases and groups for the search and as flat records for Fuse, with ids that agree.
 * Two more tests cover the search word by word and the search in turns, which must end with the
 * result of the unbroken one.
 */
import Fuse from "fuse.js";
import { expect, test } from "vitest";
import type { PhrasePair } from "#/content/phrasePairs";
import type { ContentGroup } from "#/services/records";
import { extraPhrases } from "../../../server/content/extraPhrases";
import { searchOnDevice, searchOnDeviceInTurns } from "./searchOnDevice";

const texts: string[][] = [
  ["Where does it hurt?"],
  ["Are you nervous?", "Are you nervous, madam?", "Are you nervous, sir?"],
  ["Haben Sie Schmerzen im Unterbauch oder eine Blasenentzündung gehabt?"],
  ["هل تشعر بألم في الصدر؟", "هل تشعرين بألم في الصدر؟"],
  ["pain"],
  [""],
  [],
  [
    `Before the operation you must not eat or drink anything for six hours. ${"Please tell us about every medicine that you take at home. ".repeat(4)}Do you have pain?`,
  ],
  ...extraPhrases(1500).map(({ text }) => [text]),
];
const phrases = texts.map((variants, place) => ({
  sourceTranslation: { id: place + 1, variants: variants.map((text) => ({ text })) },
})) as PhrasePair[];
const groups = ["Pain", "Night shift", "Admission", "Pregnancy and birth", "", "Pain at night"].map(
  (displayName, place) => ({ id: place + 1, displayName }) as ContentGroup,
);

const settings = {
  shouldSort: true,
  includeScore: true,
  threshold: 0.3,
  location: 0,
  distance: 500,
  minMatchCharLength: 1,
  keys: ["translations.text", "name"],
};
/**
 * Built from the phrases themselves, so that an id means the same text on both sides of the
 * comparison.
 */
const phraseRecords = phrases.map(({ sourceTranslation: { id, variants } }) => ({
  id,
  translations: variants,
}));
const groupRecords = groups.map(({ id, displayName }) => ({ id, name: displayName }));

interface PlainRecord {
  id: number;
  translations?: readonly { text: string }[];
  name?: string;
}
function searchPlainly(query: string, records: PlainRecord[]) {
  const hits = new Fuse(records, settings).search(query);
  // How well one text fits, however long it is.
  const texts = records.flatMap(({ id, translations, name }) =>
    (translations?.map(({ text }) => text) ?? [name ?? ""]).map((text) => ({ id, name: text })),
  );
  // Without the field norm a long text isn't marked down for its length, so a record counts as
  // good by its best single text. If there is one, every hit that isn't good is dropped; if there
  // is none, all hits stay.
  const good = new Set(
    new Fuse(texts, { ...settings, ignoreFieldNorm: true })
      .search(query)
      .flatMap(({ item, score }) => (score! <= 0.1 ? item.id : [])),
  );
  return hits
    .filter(({ item }) => good.size === 0 || good.has(item.id))
    .map(({ item, score }) => [item.id, score]);
}
/**
 * The sort is stable, so records with equal scores stay in the order in which the search put them
 * into the map.
 */
const inOrder = (scores: Map<number, number>) =>
  [...scores].sort(([, one], [, other]) => one - other);

/** The same slips at every run. */
function misspell(text: string, seed: number): string {
  // With seed 1 "pain" gets two slips: an x is put in at place 3, which gives "paixn", then place
  // 2 becomes e, which gives "paexn".
  const letters = [...text];
  for (let slip = 0; slip < 1 + (seed % 3); slip += 1) {
    const place = (seed * 7 + slip * 5) % letters.length;
    const kind = (seed + slip) % 4;
    if (kind === 0) letters.splice(place, 1);
    else if (kind === 1) letters.splice(place, 0, "x");
    else if (kind === 2) letters[place] = "e";
    else letters.splice(place, 2, letters[place + 1] ?? "", letters[place] ?? "");
  }
  return letters.join("");
}

const typed = [
  "p",
  "pa",
  "pain",
  "Pain",
  "pian",
  "nihgt",
  "hurt",
  "wher dos it hurt",
  "swelling in your left",
  "Do you have pain in your left shoulder when you lie down?",
  "operation you must not eat or drink anything for six hours",
  "do you have pain?",
  "medicine",
  "schmertzen",
  "Blasenentzundung",
  "بألم",
  "$&(.*)[",
  "zzzz",
  "   pain  ",
];
/**
 * Cuts 4 to 43 letters out of a text, fewer where it ends sooner, and misspells them. Both the
 * empty text and the empty list of variants fall back to "stomach".
 */
const slips = Array.from({ length: 60 }, (_, seed) => {
  const text = texts[(seed * 37) % texts.length]![0] || "stomach";
  const start = (seed * 11) % Math.max(1, text.length - 5);
  return misspell(text.slice(start, start + 4 + (seed % 40)), seed);
}).filter((query) => query.trim());

test.each([...typed, ...slips])("%j finds what a plain search finds, in its order", (query) => {
  const { results } = searchOnDevice(query, groups, phrases);
  const wanted = query.trim();
  const plain = [searchPlainly(wanted, phraseRecords), searchPlainly(wanted, groupRecords)];
  // What a plain search doesn't find is searched for word by word.
  if (wanted.includes(" ") && plain.flat().length === 0) return;
  expect([inOrder(results.phrases), inOrder(results.contentGroups)]).toEqual(plain);
});

// Shorter texts come first, hence 1, 2, 3. Several words must all be in the same text: "left" and
// "shoulder" stand in different ones, so nothing is found.
test.each([
  ["pain", [1, 2, 3]],
  ["sholder pain", [3]],
  ["left shoulder", []],
])("%j is found wherever it stands, several words also apart", (query, ids) => {
  const library = [
    "Pain",
    "Have you any pain?",
    "Do you have pain in your shoulder when you wake up?",
    "The left one?",
  ].map((text, place) => ({ sourceTranslation: { id: place + 1, variants: [{ text }] } }));
  const { results } = searchOnDevice(query, [], library as PhrasePair[]);
  expect(inOrder(results.phrases).map(([id]) => id)).toEqual(ids);
});

test("a search in turns finds the same, and nothing once aborted", async () => {
  const { signal } = new AbortController();
  const many = Array.from({ length: 40 }, () => phrases).flat();
  expect(await searchOnDeviceInTurns("swollen knee", groups, many, signal)).toEqual(
    searchOnDevice("swollen knee", groups, many),
  );
  const abort = new AbortController();
  // The first stretch runs before the call returns, so the abort falls into the first pause. The
  // signal is looked at only after a pause, so the library must be large enough to need one.
  const found = searchOnDeviceInTurns("swelling in yuor knee", groups, many, abort.signal);
  abort.abort();
  expect(await found).toBeUndefined();
});
