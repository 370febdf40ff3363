import type { Sharing } from "./types";

export const sharing = {
  isAvailable: () => typeof navigator.share === "function",
  shareText: async (text) => {
    try {
      await navigator.share({ text });
      return true;
    } catch (error) {
      if (error instanceof DOMException && error.name === "AbortError") return false;
      throw error;
    }
  },
} satisfies Sharing;
