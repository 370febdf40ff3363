import { requireOptionalNativeModule } from "expo";
import { audioMode } from "#/platform/audioMode";
import { base64ToUint8Array, uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { voice } from "#/platform/voice/voice";
import type { ConversationAudio, PcmPlayback } from "./types";

/** Methods that the lab's module lacks. */
type HandsFreeOnly = "stopCapture" | "cleanup";

type NativeAudio = Omit<
  ConversationAudio,
  "onChunk" | "onOverheard" | "onCaptureInterrupted" | "onCaptureLost" | HandsFreeOnly
> & {
  addListener(
    event: string,
    /** Base64 of 16 kHz mono 16-bit PCM. */
    listener: (event: { chunk?: string; amplitude?: number }) => void,
  ): { remove(): void };
} & Partial<Pick<ConversationAudio, HandsFreeOnly>>;

/** Takes the loudspeaker for a sound of the native module, stopping the app's current voice. */
async function speak(play: () => Promise<void>, cancel: () => Promise<void>): Promise<void> {
  const turn = voice.take();
  const stop = () => void cancel().catch(() => undefined);
  turn.signal.addEventListener("abort", stop);
  const stopSpeaking = audioMode.speak();
  try {
    await play();
  } finally {
    turn.signal.removeEventListener("abort", stop);
    stopSpeaking();
    turn.end();
  }
}

/** Gives the app's native module, or null if this build has none. */
export function findNativeAudio(
  name: "HandsFreeLiveTranslateAudio" | "LinguisticAudio",
): ConversationAudio | null {
  const audio = requireOptionalNativeModule<NativeAudio>(name);
  if (!audio) return null;
  const cancelPlayback = () => audio.cancelPlayback();
  let stopListening = () => {};
  const cancelCapture = () => audio.cancelCapture().finally(() => stopListening());
  return {
    startCapture: async (options) => {
      stopListening();
      stopListening = audioMode.listen();
      try {
        await audio.startCapture(options);
      } catch (error) {
        stopListening();
        throw error;
      }
    },
    stopCapture: () => audio.stopCapture?.().finally(() => stopListening()) ?? cancelCapture(),
    cancelCapture,
    setOutboundAudioSuppressed: (suppressed) => audio.setOutboundAudioSuppressed(suppressed),
    playGeneratedAudio: (path, options) =>
      speak(() => audio.playGeneratedAudio(path, options), cancelPlayback),
    playResumeListeningCue: (options) =>
      speak(() => audio.playResumeListeningCue(options), cancelPlayback),
    playStopListeningCue: (options) =>
      speak(() => audio.playStopListeningCue(options), cancelPlayback),
    beginStreamingPlayback: (playbackId) => audio.beginStreamingPlayback(playbackId),
    endStreamingPlayback: (playbackId) => audio.endStreamingPlayback(playbackId),
    cancelPlayback,
    cleanup: () =>
      audio.cleanup?.().finally(() => stopListening()) ?? cancelPlayback().finally(cancelCapture),
    onChunk: (listener) => {
      const subscription = audio.addListener(`${name}Chunk`, ({ chunk, amplitude }) => {
        if (!chunk) return;
        const bytes = base64ToUint8Array(chunk);
        if (bytes.length > 0) listener(bytes, amplitude ?? 0);
      });
      return () => subscription.remove();
    },
    onOverheard: () => () => {},
    // The module switches to another microphone by itself, and doesn't report it.
    onCaptureInterrupted: () => () => {},
    onCaptureLost: () => () => {},
  };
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
      playPcmStream: (streamId) =>
        speak(
          () => audio.playPcmStream(streamId),
          () => audio.cancelPcmStream(streamId),
        ),
      appendPcmStream: (streamId, bytes) =>
        audio.appendPcmStream(streamId, uint8ArrayToBase64(bytes)),
      finishPcmStream: (streamId) => audio.finishPcmStream(streamId),
      cancelPcmStream: (streamId) => audio.cancelPcmStream(streamId),
    }
  );
}
