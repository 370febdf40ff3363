import { requireOptionalNativeModule } from "expo";
import { fetch } from "expo/fetch";
import { play } from "#/platform/audioPlayback";
import { keptSounds } from "#/platform/keptSounds";
import { loudspeaker } from "#/platform/loudspeaker";
import { createSpeechStream } from "./createSpeechStream";
import type { SpeechStream, SpeechStreamOptions } from "./types";

type StreamingTtsAudio = Pick<SpeechStream, "cancel"> & {
  play(
    options: Omit<SpeechStreamOptions, "send"> & { send: undefined },
  ): Promise<{ generated: boolean }>;
  addListener(
    event: "StreamingTtsPlaybackStarted",
    listener: (event: { playbackId: string }) => void,
  ): { remove(): void };
};

const player = requireOptionalNativeModule<StreamingTtsAudio>("StreamingTtsAudio");

/** The app's own module where it was built in, else the same with what every phone build has. */
export const speechStream: SpeechStream = player
  ? {
      play: (options) => player.play({ ...options, send: undefined }),
      cancel: () => player.cancel(),
      onStarted: (listener) => {
        const subscription = player.addListener("StreamingTtsPlaybackStarted", listener);
        return () => subscription.remove();
      },
    }
  : createSpeechStream({
      ask: ({ send }, signal) => send(signal, fetch),
      open: loudspeaker.open,
      play,
      sounds: keptSounds,
    });
