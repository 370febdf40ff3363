export const CODE_LENGTH = 6;

interface CellChange {
  cells: string[];
  /** The cell that takes the focus; none leaves it where it is. */
  focus?: number;
}

export const replaceCell = (cells: readonly string[], index: number, digit: string): string[] =>
  cells.map((old, place) => (place === index ? digit : old));

/**
 * What is typed into a cell, pasted, or filled in by the system, makes of the row. It takes the place of what
 * stood there; a whole code fills the row wherever it is pasted.
 */
export function changeCell(
  cells: readonly string[],
  index: number,
  text: string,
): CellChange | undefined {
  const digits = text.replace(/\s/g, "");
  if (!/^\d*$/.test(digits) || (digits === "" && text !== "")) return undefined;
  if (digits === "") return { cells: replaceCell(cells, index, "") };
  const start = digits.length >= cells.length ? 0 : index;
  const written = digits.slice(0, cells.length - start);
  const next = Math.min(start + written.length, cells.length - 1);
  return {
    cells: cells.map((digit, place) => written[place - start] ?? digit),
    focus: next === index ? undefined : next,
  };
}

/** The code once every cell holds a digit. */
export const readCode = (cells: readonly string[]): string =>
  cells.includes("") ? "" : cells.join("");
