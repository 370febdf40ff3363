import type { ResourceUsage } from "./types";

/** Pages can't measure what they use. */
export const resourceUsage: ResourceUsage | null = null;
