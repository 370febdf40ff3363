import type { Restart } from "./types";

/** A phone runs the app once, so that nothing can change behind its back. */
export const restart = (() => {}) satisfies Restart;
