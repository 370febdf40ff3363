import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { loudspeaker } from "#/platform/loudspeaker";
import { createSpeechStream } from "./createSpeechStream";
import type { SpeechStream } from "./types";

export const speechStream: SpeechStream = createSpeechStream({
  ask: ({ send }, signal) => send(signal),
  open: loudspeaker.open,
  play,
  sounds: keptSounds,
});
