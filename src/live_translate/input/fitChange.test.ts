/*
 * Checks, with a limit of 5, that adding, inserting and replacing text each lose no more than the
 * excess.
 */
import { expect, it } from "vitest";
import { fitChange } from "./fitChange";

it.each([
  ["", "12345678", "12345"],
  ["abc", "abc1234", "abc12"],
  ["abc", "a1234bc", "a12bc"],
  ["abcde", "abXcde", "abcde"],
  ["aaaaa", "aaaaaa", "aaaaa"],
  ["abcde", "12345678", "12345"],
])("puts into %o only what fits of %o", (before, after, expected) => {
  expect(fitChange(before, after, 5)).toBe(expected);
});
