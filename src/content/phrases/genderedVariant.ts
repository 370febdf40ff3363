import type { TargetGender } from "#/services/records";

/** Without a wording for the patient's gender, the one that fits most people. */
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
