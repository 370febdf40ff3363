/*
 * Hands the whole speech, from the request to the sound, to a native module if the app contains
 * it. Each play waits for the last cancellation, listens for the start of its own playback and
 * passes an abort on to the player. The listeners and the speaking mode are released however it
 * ends.
 */
import { requireOptionalNativeModule } from "expo";
import { audioMode } from "#/platform/audioMode";
import { cancellation } from "#/platform/speechStream/cancellation";
import type { SpeechStream } from "./types";

interface StreamingTtsAudio {
  play(options: {
    endpoint: string;
    headers: Record<string, string>;
    body: string;
    playbackId: string;
    cacheKey: string;
    speed: number;
    /** Keeps the microphone running. */
    handsFreeAudioMode: boolean;
  }): Promise<{ generated: boolean }>;
  cancel(): Promise<void>;
  addListener(
    event: "StreamingTtsPlaybackStarted",
    listener: (event: { playbackId: string }) => void,
  ): { remove(): void };
}

export function findNativeSpeech(): SpeechStream | null {
  const player = requireOptionalNativeModule<StreamingTtsAudio>("StreamingTtsAudio");
  if (!player) return null;
  // Settles when the latest cancellation is through. Its errors are swallowed, so a failed one
  // can't block the next speech.
  let ending = Promise.resolve();
  const cancel = () => {
    ending = player.cancel().catch(() => undefined);
  };
  return {
    play: async ({ request, playbackId, cacheKey, speed, onStarted }, { signal }) => {
      const description = await request.describe();
      await ending;
      // Both waits above give the turn time to be aborted, and the abort listener isn't registered
      // yet.
      if (signal.aborted) throw cancellation();
      const started = player.addListener("StreamingTtsPlaybackStarted", (event) => {
        // Events carry the id of their playback, so a start that belongs to another one is
        // ignored.
        if (event.playbackId === playbackId && !signal.aborted) onStarted();
      });
      signal.addEventListener("abort", cancel);
      // Read before speak() is called, so that it tells the mode from before this speech.
      const handsFreeAudioMode = audioMode.listening.get();
      const stopSpeaking = audioMode.speak();
      try {
        return await player.play({
          ...description,
          playbackId,
          cacheKey,
          speed,
          handsFreeAudioMode,
        });
      } catch (error) {
        // Both ways of being stopped become the one error that callers recognize as a
        // cancellation.
        if (signal.aborted || (error as { code?: unknown } | null)?.code === "CANCELLED")
          throw cancellation();
        // Stops the player before the caller tries again.
        cancel();
        throw error;
      } finally {
        stopSpeaking();
        signal.removeEventListener("abort", cancel);
        started.remove();
      }
    },
  };
}
