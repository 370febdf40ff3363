/*
 * Splits the list into runs of neighbours with the same bubble id. A segment without an id stands
 * alone, and the order is kept.
 */
import type { ConversationSegment } from "./ConversationSegment";

/** The bubbles of a conversation, each with its segments. */
export function groupConversationSegments(
  segments: ConversationSegment[],
): ConversationSegment[][] {
  const groups: ConversationSegment[][] = [];
  for (const segment of segments) {
    const last = groups.at(-1);
    if (last && segment.bubbleId && last[0]?.bubbleId === segment.bubbleId) last.push(segment);
    else groups.push([segment]);
  }
  return groups;
}
