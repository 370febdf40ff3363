import type { ResourceUsage } from "./types";

/** Pages don't learn what they use. */
export const resourceUsage: ResourceUsage | null = null;
