import { baseLanguage } from "#/texts/baseLanguage";

/** The one side that speaks the language. Two dialects of it can't be told apart, so they give none. */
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
