import { expect, test } from "vitest";
import { longestPiece, unbreakablePieces } from "./longestPiece";

test.each([
  ["Haben Sie Schmerzen?", "Schmerzen?"],
  ["E-mail-address of the ward", "address"],
  ["", ""],
  // No blanks, yet it wraps anywhere: a whole sentence must not count as one word.
  ["您对任何药物过敏吗？", "吗？"],
  ["アスピリンを飲みましたか。", "か。"],
])("the longest piece of %j is %j", (text, piece) => {
  expect(longestPiece(text)).toBe(piece);
});

test("Thai wraps between words that no blank tells apart", () => {
  const sentence = "คุณแพ้ยาหรืออาหารอะไรบ้างหรือเปล่า";
  expect(unbreakablePieces(sentence).join("")).toBe(sentence);
  expect(longestPiece(sentence).length).toBeLessThan(sentence.length / 2);
});

test("the widest piece counts, not the one with the most letters", () => {
  const widths: Record<string, number> = { iiiii: 10, WWWW: 40 };
  expect(longestPiece("iiiii WWWW", (piece) => widths[piece] ?? 0)).toBe("WWWW");
});
