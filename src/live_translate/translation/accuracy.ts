/** Rounded, since 0.57 × 100 is slightly less than 57. */
export const toPercent = (fraction: number): number => Number((fraction * 100).toFixed(6));

/** Whether a translation is too uncertain to be shown. Without a score or a threshold it never is. */
export function isBelowAccuracyThreshold(
  accuracyScore: number | undefined,
  threshold: number | undefined,
): boolean {
  if (accuracyScore === undefined || threshold === undefined) return false;
  return toPercent(accuracyScore) < threshold;
}
