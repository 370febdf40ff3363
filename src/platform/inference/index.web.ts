import type { Inference } from "./types";

/** Not in browsers yet. */
export const inference: Inference | null = null;
