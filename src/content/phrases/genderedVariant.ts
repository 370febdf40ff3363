import type { TargetGender } from "#/services/records";

/** Used in this order if there is no variant for the patient's gender. */
const fallbacks: TargetGender[] = ["Neutral", "Masculine", "Feminine"];

export function getGenderedVariant<Variant extends { type: TargetGender }>(
  variants: readonly Variant[] | undefined,
  gender: TargetGender | undefined,
): Variant | undefined {
  for (const wanted of [gender, ...fallbacks]) {
    const variant = variants?.find(({ type }) => type === wanted);
    if (variant) return variant;
  }
  return undefined;
}
