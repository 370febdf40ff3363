/*
 * Offers the native audio module in the shape of `HandsFreeAudio`, or null where the module is
 * absent. Calls go straight to the module with the same arguments, and its promises come back as
 * they are. Only the chunk event changes its form, from a subscription object to a function that
 * ends it.
 */
import { requireOptionalNativeModule } from "expo";
import type { HandsFreeAudio, HandsFreeChunk } from "./types";

type HandsFreeLiveTranslateAudio = Omit<HandsFreeAudio, "onChunk"> & {
  addListener(
    event: "HandsFreeLiveTranslateAudioChunk",
    listener: (chunk: HandsFreeChunk) => void,
  ): { remove(): void };
};

const audio = requireOptionalNativeModule<HandsFreeLiveTranslateAudio>(
  "HandsFreeLiveTranslateAudio",
);

/** null where the app was built without it. */
export const handsFreeAudio: HandsFreeAudio | null = audio && {
  // The arrow functions call each method on the module itself, so callers may detach them from
  // this object without losing `this`.
  startCapture: (options) => audio.startCapture(options),
  stopCapture: () => audio.stopCapture(),
  cancelCapture: () => audio.cancelCapture(),
  setOutboundAudioSuppressed: (suppressed) => audio.setOutboundAudioSuppressed(suppressed),
  playGeneratedAudio: (path, options) => audio.playGeneratedAudio(path, options),
  playResumeListeningCue: (options) => audio.playResumeListeningCue(options),
  playStopListeningCue: (options) => audio.playStopListeningCue(options),
  beginStreamingPlayback: (playbackId) => audio.beginStreamingPlayback(playbackId),
  endStreamingPlayback: (playbackId) => audio.endStreamingPlayback(playbackId),
  cancelPlayback: () => audio.cancelPlayback(),
  cleanup: () => audio.cleanup(),
  onChunk: (listener) => {
    const subscription = audio.addListener("HandsFreeLiveTranslateAudioChunk", listener);
    return () => subscription.remove();
  },
};
