import type { HandsFreeAudio } from "./types";

/** Not in browsers yet. */
export const handsFreeAudio: HandsFreeAudio | null = null;
