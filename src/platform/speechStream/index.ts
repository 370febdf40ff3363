import { requireOptionalNativeModule } from "expo";
import type { SpeechStream } from "./types";

type StreamingTtsAudio = Pick<SpeechStream, "play" | "cancel"> & {
  addListener(
    event: "StreamingTtsPlaybackStarted",
    listener: (event: { playbackId: string }) => void,
  ): { remove(): void };
};

const player = requireOptionalNativeModule<StreamingTtsAudio>("StreamingTtsAudio");

/** null where the app was built without it. */
export const speechStream: SpeechStream | null = player && {
  play: (options) => player.play(options),
  cancel: () => player.cancel(),
  onStarted: (listener) => {
    const subscription = player.addListener("StreamingTtsPlaybackStarted", listener);
    return () => subscription.remove();
  },
};
