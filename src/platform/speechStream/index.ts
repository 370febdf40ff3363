import { play } from "#/platform/audioPlayback";
import { fetchStreamed } from "#/platform/streamedResponses";
import { loudspeaker } from "#/platform/loudspeaker";
import { createSpeechStream } from "./createSpeechStream";
import { findNativeSpeech } from "./nativeSpeech";
import type { SpeechStream } from "./types";

/** Uses the native module if the app was built with it. */
export const speechStream: SpeechStream =
  findNativeSpeech() ??
  createSpeechStream({
    fetch: fetchStreamed as unknown as typeof fetch,
    open: loudspeaker.open,
    play,
  });
