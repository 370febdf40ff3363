import type { StartCue } from "./types";

export const startCue = {
  // From then on the browser has the file at hand.
  preload: (sound) =>
    void fetch(String(sound)).catch(() => {
      // Tried again when it is played.
    }),
  play: () => false,
} satisfies StartCue;
