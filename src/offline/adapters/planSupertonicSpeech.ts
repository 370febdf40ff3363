import { plainNumbers } from "./plainNumbers";

/** A text that the model speaks in one run. */
export interface SpeechChunk {
  text: string;
  /** The next chunk continues the same sentence. */
  continues: boolean;
}

/** The model's limit, including the language tags around the text. */
const MOST_CHARACTERS = 128;
/** In characters. */
const LONGEST_ABBREVIATION = 24;

const abbreviations = new Set(
  "dr dra drs mr mrs ms prof sr sra srta jr st vs etc e.g i.e no fig approx ca z.b bzw".split(" "),
);
/**
 * Single letters, also in a row: "e.g". The text is normalized, so accents follow their letters. A small letter with an
 * accent is a word of its own, such as the "ạ" that ends Vietnamese sentences.
 */
const initials = /^(\p{L}|\p{Lu}\p{M}+)(\.(\p{L}|\p{Lu}\p{M}+))*$/u;
const sentenceEnds = new Set("!.?\u3002\uFF01\uFF1F");
const closers = new Set("!\"').?]\u00BB\u2019\u201D\u3002\uFF01\uFF09\uFF1F");
const clauseEnds = new Set(",:;\u3001\uFF0C\uFF1A\uFF1B");

const isDigit = (character = "") => /^[0-9]$/.test(character);
const isMark = (character = "") => /^\p{M}$/u.test(character);
const isSpace = (character = "") => /^\s$/.test(character);

/** Splits a text into chunks for the synthesizer, between sentences or clauses if possible. */
export function planSupertonicSpeech(
  text: string,
  language: string,
  limit = MOST_CHARACTERS,
): SpeechChunk[] {
  const size = Math.min(limit, MOST_CHARACTERS - `<${language}></${language}>`.length);
  if (!/^[a-z]{2,3}$/.test(language) || size < 1) throw new Error("offline_invalidInput");
  return sentencesOf([...normalize(text, language)], language).flatMap((sentence) => {
    const pieces = splitSentence(sentence, size);
    return pieces.map((piece, index) => ({ text: piece, continues: index < pieces.length - 1 }));
  });
}

/** Splits a chunk whose speech was too long for the model. */
export function splitSupertonicOverflow(chunk: SpeechChunk, language: string): SpeechChunk[] {
  const { length } = [...chunk.text];
  if (length < 2) throw new Error("offline_outputTooLarge");
  const chunks = planSupertonicSpeech(chunk.text, language, Math.floor(length / 2));
  return chunks.map((part, index) =>
    index === chunks.length - 1 ? { ...part, continues: chunk.continues } : part,
  );
}

function normalize(text: string, language: string): string {
  return plainNumbers(text, language)
    .replace(/[\u2013\u2014\u2212]/g, "-")
    .replace(/[\u201C\u201D]/g, '"')
    .replace(/[\u2018\u2019]/g, "'")
    .replace(/[#/[\]_|]/g, " ")
    .replace(/\s+/g, " ")
    .trim();
}

function sentencesOf(characters: string[], language: string): string[] {
  const sentences: string[] = [];
  let start = 0;
  for (let at = 0; at < characters.length; at += 1) {
    const character = characters[at]!;
    const isDot = character === ".";
    if (!sentenceEnds.has(character)) continue;
    if (isDot && (isOrdinal(characters, at, language) || isInsideSentence(characters, start, at)))
      continue;
    let end = at + 1;
    while (closers.has(characters[end] ?? "")) end += 1;
    if (isDot && end < characters.length && !isSpace(characters[end])) continue;
    sentences.push(characters.slice(start, end).join("").trim());
    start = end;
    at = end - 1;
  }
  sentences.push(characters.slice(start).join("").trim());
  return sentences.filter(Boolean);
}

/**
 * Whether the dot belongs to an ordinal such as "5. Mai" or "3. dag". In German the next word can't tell, since nouns
 * begin with a capital, too.
 */
function isOrdinal(characters: string[], dot: number, language: string): boolean {
  const [number, gap, next = ""] = [dot - 1, dot + 1, dot + 2].map((at) => characters[at]);
  return isDigit(number) && isSpace(gap) && (language === "de" || /[\p{Ll}\p{Nd}]/u.test(next));
}

/** Whether the dot is a decimal point or belongs to an abbreviation or an initial. */
function isInsideSentence(characters: string[], start: number, dot: number): boolean {
  if (isDigit(characters[dot - 1]) && isDigit(characters[dot + 1])) return true;
  const before = characters.slice(Math.max(start, dot - LONGEST_ABBREVIATION), dot).join("");
  const word = /[\p{L}\p{M}.]*$/u.exec(before)![0];
  return abbreviations.has(word.toLowerCase()) || initials.test(word);
}

/** Splits a sentence into pieces of similar length. */
function splitSentence(sentence: string, size: number): string[] {
  const characters = [...sentence];
  const pieces: string[] = [];
  let start = 0;
  while (characters.length - start > size) {
    const cut = start + lengthOfPiece(characters.slice(start), size);
    pieces.push(characters.slice(start, cut).join("").trim());
    start = cut;
    while (isSpace(characters[start])) start += 1;
  }
  const rest = characters.slice(start).join("");
  return rest ? [...pieces, rest] : pieces;
}

function lengthOfPiece(rest: string[], size: number): number {
  const wanted = rest.length / Math.ceil(rest.length / size);
  const shortest = Math.max(1, Math.floor(wanted / 2));
  const longest = Math.min(size, rest.length - shortest);
  let clause: number | undefined;
  let space: number | undefined;
  /** A space within a number such as "10 000". Only used if there is no other space. */
  let gap: number | undefined;
  const nearer = (length: number, found: number | undefined) =>
    found !== undefined && Math.abs(found - wanted) <= Math.abs(length - wanted) ? found : length;
  for (let length = shortest; length <= longest; length += 1) {
    if (isMark(rest[length])) continue;
    const last = rest[length - 1]!;
    const isInNumber = isDigit(rest[length - 2]) && isDigit(rest[length]);
    if (clauseEnds.has(last) && !(isInNumber && /[,:]/.test(last))) clause = nearer(length, clause);
    else if (isSpace(last) && isInNumber) gap = nearer(length, gap);
    else if (isSpace(last)) space = nearer(length, space);
  }
  let cut = clause ?? space ?? gap ?? Math.floor(wanted);
  while (isMark(rest[cut])) cut -= 1;
  if (cut === 0) throw new Error("offline_inputTooLarge");
  return cut;
}
