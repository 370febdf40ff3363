import type { ConversationSegment } from "./ConversationSegment";

const UNHEARD = new Set(["queued", "ready", "playing"]);

/** What is left of something said that nobody works on any more. */
export const leaveUnfinished = (segment: ConversationSegment): ConversationSegment => ({
  ...segment,
  lacks: segment.sourceFinal ? "translation" : "end",
  // The translation of half a sentence would pass for that of the whole.
  translation: undefined,
});

/** What stays of a conversation when it ends in the middle of something. */
export function breakOff(segments: ConversationSegment[]): ConversationSegment[] {
  return (
    segments
      // A typed text that came to nothing still stands in the text field.
      .filter(({ input, committed }) => committed || input === "spoken")
      .map((segment) => {
        if (UNHEARD.has(segment.playback)) return { ...segment, playback: "interrupted" };
        return segment.committed ? segment : leaveUnfinished(segment);
      })
  );
}
