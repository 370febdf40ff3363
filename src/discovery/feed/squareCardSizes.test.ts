import { describe, expect, it } from "vitest";
import { getCardWidth, getResponsiveCardSize, getWidthsWithEdgePreview } from "./squareCardSizes";

describe("square cards", () => {
  it.each([
    [375, 4, 160],
    [390, 4, 168],
    [400, 3, 172],
    [1000, 4, 180],
    [390, 2, 180],
    [0, 4, 180],
  ])("in a strip %i wide, %i of them are %i high", (width, count, height) =>
    expect(getResponsiveCardSize(width, count)).toBe(height),
  );

  it("are as wide as the longest word of their title needs, within limits", () =>
    expect([60, 150, 90, 400].map((word) => getCardWidth(168, word))).toEqual([
      168, 184, 168, 196,
    ]));

  it.each([
    [
      "the last card in sight is widened past the edge",
      390,
      [168, 184, 168, 168],
      [168, 212, 168, 168],
    ],
    ["a card crosses the edge already", 390, [168, 168, 168], [168, 168, 168]],
    ["all of them fit", 800, [180, 180, 180], [180, 180, 180]],
  ])("show that the strip goes on: %s", (_case, width, widths, shown) =>
    expect(getWidthsWithEdgePreview(widths, width)).toEqual(shown),
  );
});
