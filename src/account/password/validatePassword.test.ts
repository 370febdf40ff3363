/*
 * Pins down the limits of the password rule and the order of its checks with a table of cases.
 */
import { expect, it } from "vitest";
import { PasswordValidationStatus as Status, validatePassword } from "./validatePassword";

// The first row fails twice, being 7 long and differing from its repetition, and must report the
// length. The rows with a trailing space show that it counts as a character.
it.each([
  ["abcdefg", "other", Status.InvalidLength],
  ["aaabbbcc", undefined, Status.InvalidComplexity],
  ["aaabbbc ", undefined, Status.Valid],
  ["🙂🙂🙂🙂", undefined, Status.InvalidComplexity],
  ["abcdefgh", "abcdefgh", Status.Valid],
  ["abcdefgh", "abcdefgh ", Status.PasswordsDoNotMatch],
  ["abcdefgh", "", Status.PasswordsDoNotMatch],
])("judges %j, repeated as %j", (password, confirmation, status) =>
  expect(validatePassword(password, confirmation)).toBe(status),
);
