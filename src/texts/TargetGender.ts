import type { TargetGender as GenderVariant } from "#/services/records";

/** How the patient is addressed. */
export const TargetGender = {
  Masculine: "Masculine",
  Feminine: "Feminine",
  Neutral: "Neutral",
} as const satisfies { [Gender in GenderVariant]: Gender };
export type TargetGender = GenderVariant;
