import type { PlaylistIcon } from "#/services/records";

export const CELL = 84;
export const GAP = 8;
const WHILE_UNKNOWN = 4;
const FEWEST = 3;
const MOST = 8;

export function getColumnCount(width: number): number {
  if (width === 0) return WHILE_UNKNOWN;
  return Math.min(MOST, Math.max(FEWEST, Math.floor((width + GAP) / (CELL + GAP))));
}

/** The icons whose name holds the text, by name. */
export function findIcons(icons: readonly PlaylistIcon[], query: string): PlaylistIcon[] {
  const wanted = query.trim().toLowerCase();
  return icons
    .filter(({ displayName }) => displayName.toLowerCase().includes(wanted))
    .sort((a, b) => a.displayName.localeCompare(b.displayName));
}

/** The lines of the grid. The last one is filled up with `undefined`, so that its icons keep their columns. */
export function layOutIcons(
  icons: readonly PlaylistIcon[],
  columns: number,
): (PlaylistIcon | undefined)[][] {
  return Array.from({ length: Math.ceil(icons.length / columns) }, (_line, line) =>
    Array.from({ length: columns }, (_cell, column) => icons[line * columns + column]),
  );
}
