import type { ConversationSegment } from "./ConversationSegment";

const UNHEARD = new Set(["queued", "ready", "playing"]);

/** What stays of a conversation when it ends in the middle of something. */
export function breakOff(segments: ConversationSegment[]): ConversationSegment[] {
  return (
    segments
      // A typed text that came to nothing still stands in the text field.
      .filter(({ input, committed }) => committed || input === "spoken")
      .map((segment) => {
        if (UNHEARD.has(segment.playback)) return { ...segment, playback: "interrupted" };
        // The translation of half a sentence would pass for that of the whole.
        return segment.committed ? segment : { ...segment, translation: undefined };
      })
  );
}
