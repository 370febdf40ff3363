import { requireOptionalNativeModule } from "expo";
import { fetch } from "expo/fetch";
import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { createSpeechStream } from "./createSpeechStream";
import { openPhoneOutput } from "./phoneOutput";
import type { SpeechStream } from "./types";

type StreamingTtsAudio = Pick<SpeechStream, "play" | "cancel"> & {
  addListener(
    event: "StreamingTtsPlaybackStarted",
    listener: (event: { playbackId: string }) => void,
  ): { remove(): void };
};

const player = requireOptionalNativeModule<StreamingTtsAudio>("StreamingTtsAudio");

/** The app's own module where it was built in, else the same with what every phone build has. */
export const speechStream: SpeechStream | null = player
  ? {
      play: (options) => player.play(options),
      cancel: () => player.cancel(),
      onStarted: (listener) => {
        const subscription = player.addListener("StreamingTtsPlaybackStarted", listener);
        return () => subscription.remove();
      },
    }
  : createSpeechStream({
      fetch: (address, request) => fetch(address, request),
      open: openPhoneOutput,
      play,
      sounds: keptSounds,
    });
