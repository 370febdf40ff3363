/*
 * Plays the cue through an optional native module; without it, `preload` does nothing and `play`
 * returns false.
 */
import { requireOptionalNativeModule } from "expo";
import type { StartCue } from "./types";

const player = requireOptionalNativeModule<{
  preloadStartSound?(): void;
  playStartSound?(): void;
}>("StartRecordingCuePlayer");

export const startCue = {
  preload: (_sound) => player?.preloadStartSound?.(),
  play: () => {
    if (!player?.playStartSound) return false;
    player.playStartSound();
    return true;
  },
} satisfies StartCue;
