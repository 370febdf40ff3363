/*
 * Builds the browser's speech stream without a fetch of its own, so send receives undefined for
 * it.
 */
import { play } from "#/platform/audioPlayback";
import { loudspeaker } from "#/platform/loudspeaker";
import { createSpeechStream } from "./createSpeechStream";
import type { SpeechStream } from "./types";

export const speechStream: SpeechStream = createSpeechStream({ open: loudspeaker.open, play });
