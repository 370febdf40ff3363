import type { ContentGroup, PhraseTranslation } from "#/services/records";
import { createMatcher, type SearchableText, toSearchable } from "./approximateMatch";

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

/** With a match this good, the doubtful ones only disturb. */
const GOOD_SCORE = 0.1;
/** Half a frame: the rest of it belongs to the screen. */
const LONGEST_STRETCH_MS = 8;
const RECORDS_PER_STEP = 100;
const MOST_WORDS = 8;

// Phrases and groups stay the same records until others are fetched.
const keptTexts = new WeakMap<PhraseTranslation | ContentGroup, SearchableText[]>();

function textsOf(record: PhraseTranslation | ContentGroup): SearchableText[] {
  let texts = keptTexts.get(record);
  if (!texts) {
    const originals =
      "variants" in record ? record.variants.map(({ text }) => text) : [record.displayName];
    texts = originals.flatMap((text) => (text && toSearchable(text)) || []);
    keptTexts.set(record, texts);
  }
  return texts;
}

type Matcher = ReturnType<typeof createMatcher>;

/** The words of a text that is found nowhere as it stands, in any order. */
function createWordsMatcher(query: string): Matcher | undefined {
  const words = query.split(/\s+/);
  if (words.length === 1 || words.length > MOST_WORDS) return undefined;
  const matchers = words.map(createMatcher);
  return (text) => {
    let sum = 0;
    for (const match of matchers) {
      const score = match(text);
      if (score === undefined) return undefined;
      sum += score;
    }
    return sum / words.length;
  };
}

/** Searches a few records at each step. */
function* scoreStepwise(
  match: Matcher,
  count: number,
  getRecord: (place: number) => PhraseTranslation | ContentGroup,
): Generator<undefined, Map<number, number>> {
  const scores = new Map<number, number>();
  const good = new Set<number>();
  for (let place = 0; place < count; place += 1) {
    if (place % RECORDS_PER_STEP === RECORDS_PER_STEP - 1) yield;
    const record = getRecord(place);
    const texts = textsOf(record);
    let total: number | undefined;
    for (let index = texts.length - 1; index >= 0; index -= 1) {
      const textScore = match(texts[index]!);
      if (textScore === undefined) continue;
      // Short texts come first, but a long one that holds the very word is no doubtful match.
      if (textScore <= GOOD_SCORE) good.add(record.id);
      total = (total ?? 1) * (textScore || Number.EPSILON) ** texts[index]!.weight;
    }
    if (total !== undefined) scores.set(record.id, total);
  }
  if (good.size > 0) for (const id of scores.keys()) if (!good.has(id)) scores.delete(id);
  return scores;
}

function* searchStepwise(
  query: string,
  contentGroups: readonly ContentGroup[],
  phrases: readonly SearchedPhrase[],
): Generator<undefined, SearchScores> {
  const wanted = query.trim();
  const results: SearchScores["results"] = { phrases: new Map(), contentGroups: new Map() };
  for (const create of wanted ? [createMatcher, createWordsMatcher] : []) {
    const match = create(wanted);
    if (!match) break;
    results.phrases = yield* scoreStepwise(
      match,
      phrases.length,
      (place) => phrases[place]!.sourceTranslation,
    );
    results.contentGroups = yield* scoreStepwise(
      match,
      contentGroups.length,
      (place) => contentGroups[place]!,
    );
    if (results.phrases.size + results.contentGroups.size > 0) break;
  }
  return { results, source: "device" };
}

/** Finds phrases and groups also by misspelt words. */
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

/** The same, with pauses in which the screen answers the user. Gives nothing once aborted. */
export async function searchOnDeviceInTurns(
  query: string,
  contentGroups: readonly ContentGroup[],
  phrases: readonly SearchedPhrase[],
  signal?: AbortSignal,
): Promise<SearchScores | undefined> {
  const steps = searchStepwise(query, contentGroups, phrases);
  let turnEndsAt = performance.now() + LONGEST_STRETCH_MS;
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
    if (performance.now() < turnEndsAt) continue;
    await new Promise((resolve) => setTimeout(resolve));
    if (signal?.aborted) return undefined;
    turnEndsAt = performance.now() + LONGEST_STRETCH_MS;
  }
}
