import type { LiveTranslateTextSegment } from "#/live_translate/box/LiveTranslateTextSegmentText";

const closing = `["')\\]}»’”]*`;
/** The end of a clause, with its closing quotes and brackets. Captures the digits on both sides. */
const boundary = new RegExp(
  `(\\p{Nd}?)[!,.:;?\\u060C\\u061B\\u061F\\u2026\\u3002\\uFF01\\uFF1F]+${closing}(?=(\\p{Nd}?))|[\\r\\n]+`,
  "gu",
);

/** Splits a text into clauses, each with its punctuation. "2.5 mg" and "10:30" stay whole. */
export function splitHandsFreeTextByPunctuation(text: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  for (const match of text.matchAll(boundary)) {
    const [found, digitBefore, digitAfter] = match;
    if (digitBefore && digitAfter) continue;
    const end = match.index + found.length;
    pieces.push(text.slice(start, end));
    start = end;
  }
  pieces.push(text.slice(start));
  return pieces.map((piece) => piece.trim()).filter(Boolean);
}

export const hasClauses = (texts: { sourceText: string; translatedText: string }): boolean =>
  [texts.sourceText, texts.translatedText].some(
    (text) => splitHandsFreeTextByPunctuation(text).length > 1,
  );

type SegmentLook = Omit<LiveTranslateTextSegment, "id" | "text">;

export const createHandsFreeDisplaySegmentsFromText = (
  idPrefix: string,
  text: string,
  look: SegmentLook = {},
): LiveTranslateTextSegment[] =>
  splitHandsFreeTextByPunctuation(text).map((piece, at) => ({
    ...look,
    id: `${idPrefix}-${at}`,
    text: piece,
  }));

const lookupEnd = new RegExp(`[,:;\\u060C\\u061B\\u2026\\u3001\\uFF0C]+${closing}$`);

/** Gives a clause as the phrase library has it: with its question mark, but without a final comma. */
export const normalizeHandsFreeExactPhraseLookupText = (text: string): string =>
  text.trim().replace(lookupEnd, "").trim();

const clauseEnd = new RegExp(
  `[!,.:;?\\u060C\\u061B\\u061F\\u2026\\u3002\\uFF01\\uFF1F]+${closing}$`,
);

/** Adds the source clause's punctuation to a translation without any. */
export function appendHandsFreeSourceSegmentPunctuation(
  source: string,
  translated: string,
): string {
  const text = translated.trim();
  if (!text || clauseEnd.test(text)) return text;
  return text + (clauseEnd.exec(source.trim())?.[0] ?? "");
}

const comparable = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/^[\u00A1\u00BF]+/, "")
    .trim()
    .replace(/[!,.:;?\u060C\u061B\u061F\u2026\u3002\uFF01\uFF1F]+$/, "")
    .trim()
    .replace(/\s+/g, " ");

/** Compares a translation with a verified phrase, apart from case, spaces and final punctuation. */
export const handsFreeSegmentTextsMatchVerifiedPhrase = (a: string, b: string): boolean =>
  comparable(a) === comparable(b);
