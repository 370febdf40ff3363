import type { StartCue } from "./types";

export const startCue = {
  // Puts the file into the browser's cache.
  preload: (sound) =>
    void fetch(String(sound)).catch(() => {
      // Requested again when it is played.
    }),
  play: () => false,
} satisfies StartCue;
