export const CODE_LENGTH = 6;

interface CellChange {
  cells: string[];
  /** The cell that takes the focus; none leaves it where it is. */
  focus?: number;
}

export const replaceCell = (cells: readonly string[], index: number, digit: string): string[] =>
  cells.map((old, place) => (place === index ? digit : old));

/** The row after a cell has got new text: typed, pasted or filled in by the system. Digits fill it from there on. */
export function changeCell(
  cells: readonly string[],
  index: number,
  text: string,
): CellChange | undefined {
  const digits = text.replace(/\s/g, "");
  if (!/^\d*$/.test(digits) || (digits === "" && text !== "")) return undefined;
  if (digits === "") return { cells: replaceCell(cells, index, "") };
  const next = Math.min(index + digits.length, cells.length - 1);
  return {
    cells: cells.map((digit, place) => digits[place - index] ?? digit),
    focus: next === index ? undefined : next,
  };
}

/** The code once every cell holds a digit. */
export const readCode = (cells: readonly string[]): string =>
  cells.includes("") ? "" : cells.join("");
