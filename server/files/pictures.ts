/*
 * Makes pictures from nothing but a name, as SVG text or as PNG bytes. A hue computed from the
 * letters colours both, so they match and stay the same between runs. Known names get a line
 * drawing, and others show the name itself.
 */
import { crc32, deflateSync } from "node:zlib";
import { escapeHtml } from "../http/escapeHtml";
import { glyphs, pictureGlyphs } from "./glyphs";

/** The same name always has the same colour. */
const hueOf = (name: string) =>
  [...name].reduce((hue, letter) => (hue * 31 + (letter.codePointAt(0) ?? 0)) % 360, 7);

const line = 'fill="none" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"';

/** Returns an icon, a picture, or otherwise a drawing that shows the name. */
export function drawing(name: string): string {
  const glyph = Object.hasOwn(glyphs, name) ? glyphs[name] : undefined;
  if (glyph)
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" color="#383838" stroke="currentColor" ${line}>${glyph}</svg>`;
  const hue = hueOf(name);
  // Long names get smaller letters so that they fit: 5 letters would give 80 and are held at 56,
  // 20 letters give 20. The inner maximum avoids a division by zero for an empty name.
  const size = Math.min(56, Math.round(400 / Math.max(1, name.length)));
  // Scaled by 7, the 24 units of a glyph become 168, and (320 - 168) / 2 = 76 centres it.
  const shown = Object.hasOwn(pictureGlyphs, name)
    ? `<g transform="translate(76 76) scale(7)" stroke="hsl(${hue} 45% 28%)" ${line}>${pictureGlyphs[name]}</g>`
    : `<text x="160" y="166" font-family="Nunito Sans, system-ui, sans-serif" font-weight="700" font-size="${size}" fill="hsl(${hue} 45% 24%)" text-anchor="middle" dominant-baseline="middle">${escapeHtml(name)}</text>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 320" role="img" aria-label="${escapeHtml(name)}">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 62% 90%)"/><stop offset="1" stop-color="hsl(${hue + 35} 55% 76%)"/></linearGradient></defs>
<path fill="url(#g)" d="M0 0h320v320H0z"/>
<circle cx="262" cy="66" r="92" fill="#fff" opacity=".28"/><circle cx="46" cy="286" r="74" fill="#fff" opacity=".22"/>
${shown}
</svg>`;
}

/**
 * A PNG chunk is length, type, data and checksum. The length counts the data alone, but the
 * checksum covers the type as well.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, "latin1"), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(body), 4);
  return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
}

/** A plain PNG of the name's colour, 64 by 64. */
export function colouredPicture(name: string): Buffer {
  const side = 64;
  // One colour channel, between 105 and 225. Hue 0 gives 225 for red and 135 for green and blue.
  const part = (offset: number) =>
    Math.round(165 + 60 * Math.cos(((hueOf(name) - offset) * Math.PI) / 180));
  // Each row starts with a filter byte, 0 for none, followed by the three channels repeated 64
  // times.
  const row = Buffer.concat([
    Buffer.from([0]),
    Buffer.alloc(side * 3, Buffer.from([part(0), part(120), part(240)])),
  ]);
  const header = Buffer.from([0, 0, 0, side, 0, 0, 0, side, 8, 2, 0, 0, 0]);
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk("IHDR", header),
    chunk("IDAT", deflateSync(Buffer.concat(Array.from({ length: side }, () => row)))),
    chunk("IEND", Buffer.alloc(0)),
  ]);
}
