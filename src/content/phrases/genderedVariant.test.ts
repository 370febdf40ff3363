/*
 * Checks that the patient's gender wins if it is available, that the fallback order and not the
 * list's order decides otherwise (Feminine, Masculine gives Masculine for Neutral), and that an
 * empty list gives undefined.
 */
import { expect, it } from "vitest";
import type { TargetGender } from "#/services/records";
import { getGenderedVariant } from "./genderedVariant";

it.each<[TargetGender | undefined, TargetGender[], TargetGender | undefined]>([
  ["Feminine", ["Masculine", "Feminine", "Neutral"], "Feminine"],
  ["Feminine", ["Masculine", "Neutral"], "Neutral"],
  ["Neutral", ["Feminine", "Masculine"], "Masculine"],
  [undefined, ["Feminine"], "Feminine"],
  ["Masculine", [], undefined],
])("for %s chooses among %s: %s", (gender, types, chosen) => {
  const variants = types.map((type) => ({ type }));
  expect(getGenderedVariant(variants, gender)?.type).toBe(chosen);
});
