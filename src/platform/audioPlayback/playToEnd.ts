import { cancellation } from "#/platform/speechStream/cancellation";
import type { Play, PlaybackOptions } from "./types";

/** Resolves at the end of the sound. Fails with the cancellation error when the signal ends it before. */
export function playToEnd(
  play: Play,
  source: string | number,
  { speed, onStarted }: Pick<PlaybackOptions, "speed" | "onStarted">,
  signal: AbortSignal,
): Promise<void> {
  if (signal.aborted) return Promise.reject(cancellation());
  return new Promise<void>((resolve, reject) => {
    const stop = () => {
      playback.stop();
      reject(cancellation());
    };
    const settle = (tell: () => void) => {
      signal.removeEventListener("abort", stop);
      tell();
    };
    signal.addEventListener("abort", stop);
    const playback = play(source, {
      speed,
      onStarted,
      onEnded: () => settle(resolve),
      onError: (error) => settle(() => reject(error ?? new Error("The sound can't be played"))),
    });
  });
}
