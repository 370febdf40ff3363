/*
 * Answers from the browser's reduced-motion query, the one setting that can change here, and
 * leaves reading aloud without effect.
 */
import type { Accessibility, AccessibilitySettings } from "./types";

/**
 * Stays up to date by itself, so `current` can read `matches` at any time.
 */
const reducedMotion = window.matchMedia("(prefers-reduced-motion: reduce)");

/** Browsers don't tell pages about screen readers or bold text. */
function current(): AccessibilitySettings {
  return { boldText: false, reduceMotion: reducedMotion.matches, screenReader: false };
}

export const accessibility = {
  current,
  refresh: async () => current(),
  subscribe: (listener) => {
    const tell = () => listener(current());
    reducedMotion.addEventListener("change", tell);
    return () => reducedMotion.removeEventListener("change", tell);
  },
  readFrom: (_view) => {},
  announce: (_text, _isUrgent) => {},
} satisfies Accessibility;
