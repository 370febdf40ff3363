interface SplitText {
  left: string;
  right: string;
  /** To join the two translations with. */
  separator: string;
}

const sentenceEnds =
  /[.!?]["')\]\u2019\u201D]*\s+|[\u3002\uFF01\uFF1F]["')\]\u2019\u201D]*\s*|\n+/g;
const whiteSpace = /\s+/g;

/** Splits a trimmed text near the middle: between sentences, else between words, else between characters. */
export function splitTranslation(text: string): SplitText | undefined {
  const cut = nearestMiddle(text, sentenceEnds) ?? nearestMiddle(text, whiteSpace) ?? middle(text);
  const left = text.slice(0, cut.at).trim();
  const right = text.slice(cut.at).trim();
  if (!left || !right) return undefined;
  return { left, right, separator: cut.match.includes("\n") ? "\n\n" : " " };
}

interface Cut {
  at: number;
  match: string;
}

/** The match that ends nearest to the middle, if it lies in the middle half of the text. */
function nearestMiddle(text: string, boundary: RegExp): Cut | undefined {
  const distance = (at: number) => Math.abs(at - text.length / 2);
  let nearest: Cut | undefined;
  for (const { 0: match, index } of text.matchAll(boundary)) {
    const at = index + match.length;
    if (distance(at) > text.length / 4) continue;
    if (!nearest || distance(at) < distance(nearest.at)) nearest = { at, match };
  }
  return nearest;
}

/** Never splits a surrogate pair. */
function middle(text: string): Cut {
  const characters = [...text];
  return { at: characters.slice(0, characters.length / 2).join("").length, match: "" };
}
