import { atomTypography } from "#/design/tokens/atomTypography";
import type { TextFont } from "./TextFont";

let context: CanvasRenderingContext2D | null | undefined;

/** The width of a text on one line, as the browser would draw it. */
export function measureTextWidth(text: string, font: TextFont): number | undefined {
  context ??= document.createElement("canvas").getContext("2d");
  if (!context) return undefined;
  context.font = `${font.fontWeight ?? "400"} ${font.fontSize}px "${font.fontFamily ?? atomTypography.fontFamily}", sans-serif`;
  return context.measureText(text).width;
}
