import { requireOptionalNativeModule } from "expo";
import { base64ToUint8Array, uint8ArrayToBase64 } from "#/platform/pcm/base64";
import type { ConversationAudio, PcmPlayback } from "./types";

type NativeAudio = Omit<ConversationAudio, "onChunk" | "onCaptureLost"> & {
  addListener(
    event: string,
    /** Base64 of 16 kHz mono 16-bit PCM. */
    listener: (event: { chunk?: string; amplitude?: number }) => void,
  ): { remove(): void };
};

/** The app's own module, where this build has it. */
export function findNativeAudio(
  name: "HandsFreeLiveTranslateAudio" | "LinguisticAudio",
): ConversationAudio | null {
  const audio = requireOptionalNativeModule<NativeAudio>(name);
  return (
    audio && {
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
        const subscription = audio.addListener(`${name}Chunk`, ({ chunk, amplitude }) => {
          if (!chunk) return;
          const bytes = base64ToUint8Array(chunk);
          if (bytes.length > 0) listener(bytes, amplitude ?? 0);
        });
        return () => subscription.remove();
      },
      // It looks for another microphone by itself.
      onCaptureLost: () => () => {},
    }
  );
}

interface NativePcmAudio {
  playPcmStream(streamId: string): Promise<void>;
  appendPcmStream(streamId: string, base64: string): Promise<void>;
  finishPcmStream(streamId: string): Promise<void>;
  cancelPcmStream(streamId: string): Promise<void>;
}

export function findNativePcmAudio(): PcmPlayback | null {
  const audio = requireOptionalNativeModule<NativePcmAudio>("LinguisticPcmAudio");
  return (
    audio && {
      playPcmStream: (streamId) => audio.playPcmStream(streamId),
      appendPcmStream: (streamId, bytes) =>
        audio.appendPcmStream(streamId, uint8ArrayToBase64(bytes)),
      finishPcmStream: (streamId) => audio.finishPcmStream(streamId),
      cancelPcmStream: (streamId) => audio.cancelPcmStream(streamId),
    }
  );
}
