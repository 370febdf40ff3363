import { describe, expect, it } from "vitest";
import { longestPiece } from "#/design/text/longestPiece";
import { fitFactors, largestFit } from "./fitSearch";
import { getFullscreenLineHeight } from "./getFullscreenLineHeight";

it.each([
  [20, 35],
  [26, 35],
  [29, 37],
  [34.2, 41],
  [50, 60],
  [72, 86],
  [80, 95],
  [90, 98],
  [160, 115],
])("gives a size of %s a line height of %s", (size, lineHeight) => {
  expect(getFullscreenLineHeight(size)).toBe(lineHeight);
});

it.each([
  ["phone", 1.733 / 6, 36],
  ["tablet", 1.9 / 4, 27],
  ["giant screen", 1.9 / 4.667, 30],
])("reaches the smallest size of a %s exactly", (_screen, smallest, steps) => {
  const factors = fitFactors(smallest);
  expect(factors).toHaveLength(steps + 1);
  expect([factors[0], factors.at(-1)]).toEqual([1, smallest]);
  expect(largestFit(smallest, () => false)).toBe(smallest);
});

it("finds the largest step that fits", () => {
  const tried: number[] = [];
  const fit = largestFit(0.3, (factor) => tried.push(factor) > 0 && factor <= 0.65);
  expect(fit).toBeCloseTo(0.64);
  expect(tried.length).toBeLessThan(7);
});

/** A phone: letters half as wide as they are high, in a column of 342. */
const sizeInColumn = (text: string) =>
  90 * largestFit(1.733 / 6, (factor) => longestPiece(text).length * 45 * factor <= 338);

describe("the largest size that the words of a sentence allow", () => {
  it.each([
    ["English", "Are you allergic to any medicine?", 70],
    ["Arabic", "هل تعاني من أي حساسية تجاه الأدوية؟", 80],
    ["Thai", "คุณเคยมีอาการแพ้ยาหรืออาหารชนิดใดชนิดหนึ่งหรือไม่", 80],
    ["Chinese", "您是否对任何药物或食物过敏？", 90],
    ["Japanese", "薬や食べ物にアレルギーはありますか？", 90],
    ["Burmese", "သင့်တွင် ဆေးဝါးဓာတ်မတည့်မှု ရှိပါသလား", 60],
    ["Khmer", "តើអ្នកមានអាឡែស៊ីនឹងថ្នាំទេ", 60],
  ])("%s", (_language, text, atLeast) => {
    expect(sizeInColumn(text)).toBeGreaterThanOrEqual(atLeast);
  });

  it("shrinks for a long German word, down to the smallest", () => {
    expect(sizeInColumn("Wo ist Ihre Krankenkarte?")).toBeLessThan(75);
    expect(sizeInColumn("Auslandskrankenversicherung?")).toBeCloseTo(25.995);
  });
});
