import type { TextFont } from "./TextFont";

/** Phones report the lines they laid out (`onTextLayout`) and can't tell a width beforehand. */
export function measureTextWidth(_text: string, _font: TextFont): number | undefined {
  return undefined;
}
