import { play } from "#/platform/audioPlayback";
import { fetchBegun } from "#/platform/begunAnswers";
import { loudspeaker } from "#/platform/loudspeaker";
import { createSpeechStream } from "./createSpeechStream";
import { findNativeSpeech } from "./nativeSpeech";
import type { SpeechStream } from "./types";

/** The app's own module where it was built in, else the same with what every phone build has. */
export const speechStream: SpeechStream =
  findNativeSpeech() ??
  createSpeechStream({
    fetch: fetchBegun as unknown as typeof fetch,
    open: loudspeaker.open,
    play,
  });
