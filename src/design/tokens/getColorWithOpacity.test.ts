import { expect, it } from "vitest";
import { getColorWithOpacity } from "./getColorWithOpacity";

it.each([
  ["#02376C", "rgba(2, 55, 108, 0.5)"],
  ["#02376Cff", "rgba(2, 55, 108, 0.5)"],
  ["rgb(10, 20, 30)", "rgba(10, 20, 30, 0.5)"],
  ["rgba(10,20,30,0.9)", "rgba(10, 20, 30, 0.5)"],
  ["teal", "rgba(255, 255, 255, 0.5)"],
])("makes %s half transparent: %s", (color, expected) => {
  expect(getColorWithOpacity(color, 0.5)).toBe(expected);
});
