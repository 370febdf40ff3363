import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { openBrowserOutput } from "./browserOutput";
import { createSpeechStream } from "./createSpeechStream";
import type { SpeechStream } from "./types";

export const speechStream: SpeechStream = createSpeechStream({
  ask: ({ send }, signal) => send(signal),
  open: openBrowserOutput,
  play,
  sounds: keptSounds,
});
