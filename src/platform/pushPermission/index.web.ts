import type { PushPermission } from "./types";

/** Messages are pushed to phones only. */
export const pushPermission = {
  current: async () => "unavailable",
  request: async () => "unavailable",
} satisfies PushPermission;
