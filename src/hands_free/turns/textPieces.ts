import type { LiveTranslateTextSegment } from "#/live_translate/box/LiveTranslateTextSegmentText";

const closing = `["')\\]}»’”]*`;
/** Ends of clauses, with the quotes and brackets that they close. The digits beside them are caught too. */
const boundary = new RegExp(
  `(\\p{Nd}?)[!,.:;?\\u060C\\u061B\\u061F\\u2026\\u3002\\uFF01\\uFF1F]+${closing}(?=(\\p{Nd}?))|[\\r\\n]+`,
  "gu",
);

/** Clause by clause, each with its punctuation. "2.5 mg" and "10:30" stay whole. */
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

/** As the library of phrases knows a clause: with its question mark, but without the comma after it. */
export const normalizeHandsFreeExactPhraseLookupText = (text: string): string =>
  text.trim().replace(lookupEnd, "").trim();

const clauseEnd = new RegExp(
  `[!,.:;?\\u060C\\u061B\\u061F\\u2026\\u3002\\uFF01\\uFF1F]+${closing}$`,
);

/** Ends a translated clause as the spoken one ends, unless it has an end of its own. */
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

/** Whether a translation says just what the verified phrase says. */
export const handsFreeSegmentTextsMatchVerifiedPhrase = (a: string, b: string): boolean =>
  comparable(a) === comparable(b);
