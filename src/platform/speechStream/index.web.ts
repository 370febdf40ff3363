import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { isWebBuild } from "#/platform/target";
import { openBrowserOutput } from "./browserOutput";
import { createSpeechStream } from "./createSpeechStream";
import type { SpeechStream } from "./types";

/** The web build asks for whole speeches; the phone app streams them in the browser too. */
export const speechStream: SpeechStream | null = isWebBuild
  ? null
  : createSpeechStream({
      fetch: (address, request) => fetch(address, request),
      open: openBrowserOutput,
      play,
      sounds: keptSounds,
    });
