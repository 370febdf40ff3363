/** The kinds of matches, from best to worst. Only the best kind that was found is used. */
export const Fit = {
  Whole: 6,
  Beginning: 5,
  Inside: 4,
  Swapped: 3,
  SameStem: 2,
  Misspelt: 1,
} as const;

const shortestInside = (word: string) => (word.charCodeAt(0) < 0x250 ? 4 : 2);
const mostMistakes = (length: number) => (length < 4 ? 0 : length < 8 ? 1 : 2);

const isSwapped = (one: string, other: string, place: number) =>
  one[place] === other[place - 1] && one[place - 1] === other[place];

let rows = [new Int32Array(64), new Int32Array(64), new Int32Array(64)] as const;

/** Counts the differences between two words: missing, additional, wrong and swapped letters. Stops at the limit. */
function countMistakes(one: string, other: string, limit: number): number {
  if (Math.abs(one.length - other.length) > limit) return limit + 1;
  if (rows[0].length <= other.length)
    rows = [0, 1, 2].map(() => new Int32Array(2 * other.length)) as unknown as typeof rows;
  let [beforeLast, last, row] = rows;
  for (let column = 0; column <= other.length; column += 1) last[column] = column;
  for (let line = 1; line <= one.length; line += 1) {
    let fewest = (row[0] = line);
    for (let column = 1; column <= other.length; column += 1) {
      const isSame = one[line - 1] === other[column - 1];
      let mistakes = Math.min(
        last[column]! + 1,
        row[column - 1]! + 1,
        last[column - 1]! + (isSame ? 0 : 1),
      );
      if (
        line > 1 &&
        column > 1 &&
        one[line - 1] === other[column - 2] &&
        one[line - 2] === other[column - 1]
      )
        mistakes = Math.min(mistakes, beforeLast[column - 2]! + 1);
      row[column] = mistakes;
      fewest = Math.min(fewest, mistakes);
    }
    if (fewest > limit) return limit + 1;
    [beforeLast, last, row] = [last, row, beforeLast];
  }
  return last[other.length]!;
}

/** Whether two neighbouring letters are swapped, and all others are equal. */
function isOneSwap(one: string, other: string): boolean {
  if (one.length !== other.length) return false;
  let place = 0;
  while (one[place] === other[place]) place += 1;
  return isSwapped(one, other, place + 1) && one.slice(place + 2) === other.slice(place + 2);
}

/** Whether only the endings differ, as in "allergy" and "allergic". Double letters count once: "alergies". */
function hasSameStem(one: string, other: string): boolean {
  let [place, at] = [0, 0];
  while (place < one.length && one[place] === other[at]) {
    const letter = one[place];
    while (one[place] === letter) place += 1;
    while (other[at] === letter) at += 1;
  }
  return Math.min(place, at) >= 5 && one.length - place <= 2 && other.length - at <= 3;
}

/** Compares a typed word with a word of a text. Gives a `Fit`, or 0 if they don't match. */
export function fitOf(typed: string, word: string): number {
  if (word === typed) return Fit.Whole;
  if (word.startsWith(typed)) return Fit.Beginning;
  if (typed.length >= shortestInside(typed) && word.includes(typed)) return Fit.Inside;
  if (hasSameStem(typed, word)) return Fit.SameStem;
  const limit = mostMistakes(typed.length);
  if (limit === 0) return 0;
  if (isOneSwap(typed, word)) return Fit.Swapped;
  if (countMistakes(typed, word, limit) <= limit) return Fit.Misspelt;
  // An unfinished word with a mistake is compared with the beginning of a longer one.
  const isBegun =
    typed.length >= 5 &&
    word.length > typed.length + limit &&
    countMistakes(typed, word.slice(0, typed.length), 1) <= 1;
  return isBegun ? Fit.Misspelt : 0;
}
