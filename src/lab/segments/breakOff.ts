import type { ConversationSegment } from "./ConversationSegment";

const UNHEARD = new Set(["queued", "ready", "playing"]);

/** Marks a segment as incomplete when work on it has stopped. */
export const leaveUnfinished = (segment: ConversationSegment): ConversationSegment => ({
  ...segment,
  lacks: segment.sourceFinal ? "translation" : "end",
  // The translation of half a sentence could be taken for that of the whole.
  translation: undefined,
});

/** The segments that remain when an interaction ends while some are unfinished. */
export function breakOff(segments: ConversationSegment[]): ConversationSegment[] {
  return (
    segments
      // A typed text without a translation is still in the text field.
      .filter(({ input, committed }) => committed || input === "spoken")
      .map((segment) => {
        if (UNHEARD.has(segment.playback)) return { ...segment, playback: "interrupted" };
        return segment.committed ? segment : leaveUnfinished(segment);
      })
  );
}
