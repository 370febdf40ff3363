/*
 * Shares text through the browser's share dialog and reports its AbortError, a closed dialog, as
 * null.
 */
import type { Sharing } from "./types";

export const sharing = {
  shareText: async (text): ReturnType<Sharing["shareText"]> => {
    try {
      await navigator.share({ text });
      return {};
    } catch (error) {
      if (error instanceof DOMException && error.name === "AbortError") return null;
      throw error;
    }
  },
} satisfies Sharing;
