export const CODE_LENGTH = 6;

export interface CellChange {
  cells: string[];
  /** The cell that takes the focus; none leaves it where it is. */
  focus?: number;
}

export const replaceCell = (cells: readonly string[], index: number, digit: string): string[] =>
  cells.map((old, place) => (place === index ? digit : old));

/** What a cell's new text, typed, pasted or filled in by the system, makes of the row. */
export function changeCell(
  cells: readonly string[],
  index: number,
  text: string,
): CellChange | undefined {
  // Whole codes are often copied with a blank at their end.
  const trimmed = text.trim();
  const digits = trimmed.length > 1 ? trimmed : text;
  if (!/^\d*$/.test(digits)) return undefined;
  const isLast = index === cells.length - 1;
  if (digits.length > 1 && !isLast) {
    const written = digits.slice(0, cells.length - index);
    return {
      cells: cells.map((digit, place) => written[place - index] ?? digit),
      focus: index + written.length - 1,
    };
  }
  return {
    cells: replaceCell(cells, index, digits.slice(0, 1)),
    focus: digits === "" || isLast ? undefined : index + 1,
  };
}

/** The code once every cell holds a digit. */
export const readCode = (cells: readonly string[]): string =>
  cells.includes("") ? "" : cells.join("");
