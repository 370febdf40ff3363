import type { ContentGroup, PhraseTranslation } from "#/services/records";
import { Fit, fitOf } from "./wordMatch";
import { toWordForms, toWords } from "./words";
import { wait } from "#/platform/scheduling/wait";

/** Phrases are searched in the user's language. */
interface SearchedPhrase {
  sourceTranslation: PhraseTranslation;
}

export interface SearchScores {
  /** By id. */
  results: { phrases: Map<number, number>; contentGroups: Map<number, number> };
  /** The search service gives better matches a higher score, the device a lower one. */
  source: "intelligent_search" | "device";
}

/** Half a frame, so that the screen stays responsive. */
const LONGEST_STRETCH_MS = 8;
const RECORDS_PER_STEP = 100;
/** Results with less than this share of the best one's score are left out. */
const SMALLEST_SHARE = 0.75;

interface Text {
  id: number;
  length: number;
}

/** The texts that contain each word. */
interface WordIndex {
  texts: Text[];
  places: Map<string, number[]>;
}

// Cached for each fetched list of phrases or groups.
const keptIndexes = new WeakMap<readonly object[], WordIndex>();

function* indexOf<Item extends object>(
  items: readonly Item[],
  read: (item: Item) => { id: number; texts: (string | undefined)[] },
): Generator<undefined, WordIndex> {
  const kept = keptIndexes.get(items);
  if (kept) return kept;
  const index: WordIndex = { texts: [], places: new Map() };
  for (const [place, item] of items.entries()) {
    if (place % RECORDS_PER_STEP === RECORDS_PER_STEP - 1) yield;
    const { id, texts } = read(item);
    for (const text of new Set(texts)) {
      if (!text) continue;
      const words = new Set(toWordForms(text));
      const at = index.texts.push({ id, length: words.size }) - 1;
      for (const word of words) {
        const places = index.places.get(word);
        if (places) places.push(at);
        else index.places.set(word, [at]);
      }
    }
  }
  keptIndexes.set(items, index);
  return index;
}

/** Finds the texts with the best matches for a typed word. Gives false if there are none. */
function findWord(typed: string, { texts, places }: WordIndex) {
  const found: { fit: number; at: number[] }[] = [];
  let best = 0;
  for (const [word, at] of places) {
    const fit = fitOf(typed, word);
    if (fit === 0) continue;
    best = Math.max(best, fit);
    found.push({ fit, at });
  }
  const worst = Math.min(best, Fit.Beginning);
  const fits = new Uint8Array(texts.length);
  let amount = 0;
  for (const { fit, at } of found) {
    if (fit < worst) continue;
    for (const place of at) {
      if (!fits[place]) amount += 1;
      fits[place] = Math.max(fits[place]!, fit);
    }
  }
  // Words that many texts contain have a low weight.
  return amount > 0 && { fits, weight: Math.log(1 + texts.length / (1 + amount)) };
}

/** Lower scores are better: first the texts with all words, weighted by how rare they are, then the shorter ones. */
function* scoreWords(words: string[], index: WordIndex): Generator<undefined, Map<number, number>> {
  const held = new Float64Array(index.texts.length);
  let all = 0;
  for (const word of words) {
    const found = findWord(word, index);
    yield;
    if (!found) continue;
    const { fits, weight } = found;
    all += weight;
    for (const [at, fit] of fits.entries())
      if (fit > 0) held[at]! += weight * (1 - (Fit.Whole - fit) / 100);
  }
  const scores = new Map<number, number>();
  const least = held.reduce((most, one) => Math.max(most, one), 0) * SMALLEST_SHARE;
  if (least === 0) return scores;
  for (const [at, { id, length }] of index.texts.entries()) {
    if (held[at]! < least) continue;
    const score = 1 - held[at]! / all + Math.min(length, 100) / 10_000;
    scores.set(id, Math.min(score, scores.get(id) ?? Infinity));
  }
  return scores;
}

function* searchStepwise(
  query: string,
  contentGroups: readonly ContentGroup[],
  phrases: readonly SearchedPhrase[],
): Generator<undefined, SearchScores> {
  const words = [...new Set(toWords(query))];
  const phraseIndex = yield* indexOf(phrases, ({ sourceTranslation: { id, variants } }) => ({
    id,
    texts: variants.map(({ text }) => text),
  }));
  const groupIndex = yield* indexOf(contentGroups, ({ id, displayName }) => ({
    id,
    texts: [displayName],
  }));
  return {
    results: {
      phrases: yield* scoreWords(words, phraseIndex),
      contentGroups: yield* scoreWords(words, groupIndex),
    },
    source: "device",
  };
}

/** Finds phrases and groups by words, in any order and with spelling mistakes. */
export function searchOnDevice(
  query: string,
  contentGroups: readonly ContentGroup[] = [],
  phrases: readonly SearchedPhrase[] = [],
): SearchScores {
  const steps = searchStepwise(query, contentGroups, phrases);
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

interface SearchedContent {
  contentGroups: readonly ContentGroup[];
  phrases: readonly SearchedPhrase[];
}

/** The same, with pauses in which the screen answers the user. Gives nothing once aborted. */
export async function searchOnDeviceInTurns(
  query: string,
  { contentGroups, phrases }: SearchedContent,
  signal?: AbortSignal,
): Promise<SearchScores | undefined> {
  const steps = searchStepwise(query, contentGroups, phrases);
  let turnEndsAt = performance.now() + LONGEST_STRETCH_MS;
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
    if (performance.now() < turnEndsAt) continue;
    await wait(0);
    if (signal?.aborted) return undefined;
    turnEndsAt = performance.now() + LONGEST_STRETCH_MS;
  }
}
