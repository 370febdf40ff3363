import type { SpeechStream } from "./types";

/** Not in browsers yet. */
export const speechStream: SpeechStream | null = null;
