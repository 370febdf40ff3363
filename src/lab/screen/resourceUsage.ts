/*
 * Turns raw resource snapshots into a processor percentage and a readable memory size, giving
 * undefined where the input allows no sensible figure.
 */
import type { ResourceUsageSnapshot } from "#/platform/resourceUsage/types";

const GIBIBYTE = 1_073_741_824;
const MEBIBYTE = 1_048_576;

/**
 * Number.isFinite converts nothing, so undefined, NaN and numeric strings all fail.
 */
const nonnegative = (value: unknown): value is number =>
  Number.isFinite(value) && Number(value) >= 0;

/** The app's share of all processors between two moments. */
export function appCpuPercent(
  before: ResourceUsageSnapshot | undefined,
  now: ResourceUsageSnapshot,
): number | undefined {
  const values = [
    before?.cpuTimeMs,
    now.cpuTimeMs,
    before?.elapsedTimeMs,
    now.elapsedTimeMs,
    now.cpuCoreCount,
  ];
  if (!values.every(nonnegative)) return undefined;
  const [usedBefore = 0, used = 0, since = 0, until = 0, cores = 0] = values;
  // Guards the divisions and rejects counters that stand still or run backwards.
  if (cores === 0 || until <= since || used < usedBefore) return undefined;
  // 3000 ms of work within 2000 ms on 2 cores gives 75.
  return Math.min(100, ((used - usedBefore) / (until - since) / cores) * 100);
}

export function resourceBytes(bytes: number | undefined): string | undefined {
  if (!nonnegative(bytes)) return undefined;
  return bytes >= GIBIBYTE
    ? `${(bytes / GIBIBYTE).toFixed(1)} GiB`
    : `${Math.round(bytes / MEBIBYTE)} MiB`;
}
