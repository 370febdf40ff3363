import { baseLanguage } from "#/texts/baseLanguage";

/** Finds the side with this language. Undefined if both sides have it, in two dialects. */
export function matchLanguage<Side extends { cultureCode: string; translationCode: string }>(
  code: string,
  sides: readonly Side[],
): Side | undefined {
  const base = baseLanguage(code);
  const matching = sides.filter(
    (side) =>
      baseLanguage(side.cultureCode) === base || baseLanguage(side.translationCode) === base,
  );
  return matching.length === 1 ? matching[0] : undefined;
}
