/** How well a text fits is its share of wrong letters, plus how far behind the start it does so. */
const WORST_SCORE = 0.3;
const FULL_SCORE_DISTANCE = 500;
/** No text that holds the query fits better, unless it is the query. */
const BEST_PARTIAL_SCORE = 0.001;
const LONGEST_PIECE = 32;

/** What is kept of a text, so that most of those that can't match cost nothing. */
export interface SearchableText {
  text: string;
  /** Short texts count more. */
  weight: number;
  /** Which letters occur: one bit stands for several of them. */
  letters: number;
}

export function toSearchable(original: string): SearchableText | undefined {
  if (!original.trim()) return undefined;
  const text = original.toLowerCase();
  let letters = 0;
  for (let place = 0; place < text.length; place += 1) letters |= 1 << text.charCodeAt(place);
  const words = original.split(" ").filter(Boolean).length;
  return { text, weight: Math.round(1000 / Math.sqrt(words)) / 1000, letters };
}

interface Piece {
  pattern: string;
  /** Where in a text the piece is expected. */
  expectedAt: number;
  /** For each letter, its places in the pattern as bits, counted from the end. */
  places: Int32Array;
  letters: number[];
  mostErrors: number;
}

function toPiece(pattern: string, expectedAt: number): Piece {
  const codes = Array.from({ length: pattern.length }, (_, place) => pattern.charCodeAt(place));
  const places = new Int32Array(0x10000);
  codes.forEach((code, place) => (places[code]! |= 1 << (codes.length - place - 1)));
  let mostErrors = 0;
  while ((mostErrors + 1) / codes.length <= WORST_SCORE) mostErrors += 1;
  return {
    pattern,
    expectedAt,
    places,
    letters: codes,
    mostErrors,
  };
}

function toPieces(query: string): Piece[] {
  if (query.length <= LONGEST_PIECE) return [toPiece(query, 0)];
  const starts = Array.from(
    { length: Math.floor(query.length / LONGEST_PIECE) },
    (_, piece) => piece * LONGEST_PIECE,
  );
  if (query.length % LONGEST_PIECE > 0) starts.push(query.length - LONGEST_PIECE);
  return starts.map((start) => toPiece(query.slice(start, start + LONGEST_PIECE), start));
}

function hasLetters({ letters }: SearchableText, piece: Piece): boolean {
  let missing = 0;
  for (const letter of piece.letters) if (!(letters & (1 << letter))) missing += 1;
  return missing <= piece.mostErrors;
}

/**
 * Whether the piece stands anywhere with few enough errors for its place. One run over the text, from its end,
 * which keeps as bits how the number of errors changes from letter to letter of the pattern (Myers).
 */
function isNear(text: string, { pattern, places, expectedAt }: Piece): boolean {
  const length = pattern.length;
  const expected = Math.min(expectedAt, text.length);
  const last = 1 << (length - 1);
  let more = -1;
  let fewer = 0;
  let errors = length;
  for (let place = text.length - 1; place >= 0; place -= 1) {
    const equal = places[text.charCodeAt(place)]! | fewer;
    const same = (((equal & more) + more) ^ more) | equal;
    let rises = fewer | ~(more | same);
    let falls = more & same;
    if (rises & last) errors += 1;
    else if (falls & last) errors -= 1;
    rises <<= 1;
    falls <<= 1;
    fewer = rises & same;
    more = falls | ~(rises | same);
    if (errors / length + Math.abs(expected - place) / FULL_SCORE_DISTANCE <= WORST_SCORE)
      return true;
  }
  return false;
}

// Used again for every text: making them anew took most of the time.
let row = new Int32Array(1024);
let previousRow = new Int32Array(1024);

/**
 * Bitap: one bit for each letter of the pattern, one row for each further error allowed. Gives the score,
 * negative where the text doesn't match.
 */
function matchPiece(text: string, piece: Piece): number {
  const { pattern, expectedAt, places } = piece;
  const length = pattern.length;
  const expected = Math.min(expectedAt, text.length);
  const scoreOf = (errors: number, place: number) =>
    errors / length + Math.abs(expected - place) / FULL_SCORE_DISTANCE;

  let worst = WORST_SCORE;
  let found = text.indexOf(pattern, expected);
  // The usual case: the pattern as it is, and nothing with an error could be better.
  if (expected === 0 && found >= 0 && scoreOf(0, found) <= worst && 1 / length > scoreOf(0, found))
    return Math.max(BEST_PARTIAL_SCORE, scoreOf(0, found));
  if (found < 0 && 1 / length > worst) return -1;
  while (found >= 0) {
    worst = Math.min(worst, scoreOf(0, found));
    found = text.indexOf(pattern, found + length);
  }

  if (row.length < text.length + length + 2) {
    row = new Int32Array(2 * (text.length + length + 2));
    previousRow = new Int32Array(row.length);
  }
  const whole = 1 << (length - 1);
  let isMatch = false;
  let score = 1;
  let reach = length + text.length;
  for (let errors = 0; errors < length; errors += 1) {
    let near = 0;
    let middle = reach;
    while (near < middle) {
      if (scoreOf(errors, expected + middle) <= worst) near = middle;
      else reach = middle;
      middle = Math.floor((reach - near) / 2 + near);
    }
    reach = middle;
    let start = Math.max(1, expected - reach + 1);
    const end = Math.min(expected + reach, text.length) + length;
    row[end + 1] = (1 << errors) - 1;
    for (let place = end; place >= start; place -= 1) {
      const letter = place <= text.length ? places[text.charCodeAt(place - 1)]! : 0;
      let bits = ((row[place + 1]! << 1) | 1) & letter;
      if (errors > 0)
        bits |=
          ((previousRow[place + 1]! | previousRow[place]!) << 1) | 1 | previousRow[place + 1]!;
      row[place] = bits;
      if (!(bits & whole)) continue;
      score = scoreOf(errors, place - 1);
      if (score > worst) continue;
      worst = score;
      isMatch = true;
      if (place - 1 <= expected) {
        row.fill(0, 0, place);
        break;
      }
      start = Math.max(1, 2 * expected - place + 1);
    }
    if (scoreOf(errors + 1, expected) > worst) break;
    [row, previousRow] = [previousRow, row];
  }
  score = Math.max(BEST_PARTIAL_SCORE, score);
  return isMatch ? score : -score;
}

/** Gives a function that tells how well a text fits the query: from 0, perfect, to 1. Nothing if it doesn't. */
export function createMatcher(query: string): (text: SearchableText) => number | undefined {
  const wanted = query.toLowerCase();
  const pieces = toPieces(wanted);
  return (searchable) => {
    if (searchable.text === wanted) return 0;
    const { text } = searchable;
    if (!pieces.some((piece) => hasLetters(searchable, piece) && isNear(text, piece)))
      return undefined;
    let sum = 0;
    let isMatch = false;
    for (const piece of pieces) {
      const score = matchPiece(text, piece);
      isMatch ||= score > 0;
      sum += Math.abs(score);
    }
    return isMatch ? sum / pieces.length : undefined;
  };
}
