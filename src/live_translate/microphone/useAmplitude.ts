import { useEffect, useRef } from "react";
import type { Watchable } from "#/platform/Watched";
import type { AmplitudePulseHandle } from "./AmplitudePulse";

/** The loudness for the pulse round a microphone button. Animates it without drawing the screen again. */
export function useAmplitude(level: Watchable<number>) {
  const amplitude = useRef<AmplitudePulseHandle>(null);
  useEffect(
    () =>
      level.subscribe(() => {
        const loudness = level.get();
        amplitude.current?.animate(loudness, loudness === 0);
      }),
    [level],
  );
  return amplitude;
}
