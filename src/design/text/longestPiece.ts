/** Chinese and Japanese wrap between any two characters. */
const ideograph = /[\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]/;
const ideographs =
  /[\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]|[^\u3040-\u30ff\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]+/g;
/** Thai, Lao, Burmese and Khmer wrap between words, but write no blank there. */
const unspaced = /[\u0e00-\u0eff\u1000-\u109f\u1780-\u17ff]/;
/** Marks that never begin a line. */
const closing = /^[、。，．：；？！…ー々」』）】》.,:;?!%)\]]+/;

/** Phones have no dictionary to ask; hardly any of these words is longer than this. */
const longWord = 10;

function splitWords(run: string): string[] {
  const Segmenter = globalThis.Intl?.Segmenter;
  if (Segmenter) {
    const words = new Segmenter(undefined, { granularity: "word" }).segment(run);
    return Array.from(words, ({ segment }) => segment);
  }
  return run.match(new RegExp(`.{1,${longWord}}`, "g")) ?? [];
}

function splitWord(word: string): string[] {
  if (unspaced.test(word)) return splitWords(word);
  if (ideograph.test(word)) return word.match(ideographs) ?? [];
  return word.match(/[^-]*-+|[^-]+/g) ?? [];
}

/** The pieces between which a line may break. */
export function unbreakablePieces(text: string): string[] {
  return text.split(/[\s\u200b]+/).flatMap((word) => {
    const pieces: string[] = [];
    for (const piece of splitWord(word)) {
      if (pieces.length > 0 && closing.test(piece)) pieces[pieces.length - 1] += piece;
      else pieces.push(piece);
    }
    return pieces;
  });
}

/** What decides how large a text can be drawn in a narrow column. */
export function longestPiece(
  text: string,
  widthOf: (piece: string) => number = (piece) => piece.length,
): string {
  let longest = "";
  let width = 0;
  for (const piece of unbreakablePieces(text)) {
    const pieceWidth = widthOf(piece);
    if (pieceWidth > width) [longest, width] = [piece, pieceWidth];
  }
  return longest;
}
