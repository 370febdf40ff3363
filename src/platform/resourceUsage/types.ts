/** Each value may be missing or no number. */
export type ResourceUsageSnapshot = {
  cpuTimeMs?: number;
  elapsedTimeMs?: number;
  cpuCoreCount?: number;
  memoryUsedBytes?: number;
};

export type ResourceUsage = { getSnapshot?(): Promise<ResourceUsageSnapshot> };
