/** 0.57 is 57, though 0.57 × 100 falls just short of it. Nothing is rounded up: 79.6 % is not 80 %. */
export function toWholePercent(fraction: number): number {
  return Math.floor(Number((fraction * 100).toFixed(6)));
}

/** Whether a translation is too uncertain to be shown. Without a score or a threshold it never is. */
export function isBelowAccuracyThreshold(
  accuracyScore: number | undefined,
  threshold: number | undefined,
): boolean {
  if (accuracyScore === undefined || threshold === undefined) return false;
  return toWholePercent(accuracyScore) < threshold;
}
