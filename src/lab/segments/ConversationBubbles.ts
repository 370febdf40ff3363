import type { SideIndex } from "#/offline/contract/labSettings";
import { resolvedSegmentLanguage, type ConversationSegment } from "./ConversationSegment";
import { speakerOf } from "./speakerOf";

interface Bubble {
  /** That of its first segment. */
  id: string;
  /** The bubble that its first segment was in before. */
  previousId?: string;
  first: ConversationSegment;
  memberIds: string[];
  speakerId?: string;
  /** Known as soon as a segment has a language. */
  language?: string;
  side?: SideIndex;
  /** Later segments may still join. */
  acceptsContinuation: boolean;
}

const NOT_YET_HEARD = new Set(["idle", "queued", "ready"]);

const agree = (one: unknown, other: unknown) =>
  one === undefined || other === undefined || one === other;

/** Gathers the segments that one speaker said in one go, and keeps them together while they change. */
export class ConversationBubbles {
  #bubbles: Bubble[] = [];

  /** Later segments get new bubbles. */
  close(): void {
    for (const bubble of this.#bubbles) bubble.acceptsContinuation = false;
  }

  clear(): void {
    this.#bubbles = [];
  }

  /** The same segments, each with its bubble. */
  update(segments: ConversationSegment[]): ConversationSegment[] {
    const former = new Map(
      this.#bubbles.flatMap((bubble) => bubble.memberIds.map((id) => [id, bubble] as const)),
    );
    this.#bubbles = [];
    return segments.map((segment) => {
      const bubbleId = this.#place(segment, former.get(segment.segmentId)).id;
      return segment.bubbleId === bubbleId ? segment : { ...segment, bubbleId };
    });
  }

  #place(segment: ConversationSegment, former?: Bubble): Bubble {
    const speakerId = speakerOf(segment.speakerId);
    const language = resolvedSegmentLanguage(segment.language).trim().toLowerCase() || undefined;
    const side = language === undefined ? undefined : segment.side;
    const isOpen =
      segment.input === "spoken" &&
      (former?.acceptsContinuation ?? true) &&
      NOT_YET_HEARD.has(segment.playback);

    const last = this.#bubbles.at(-1);
    const joins =
      last?.first.turnId === segment.turnId &&
      segment.input === "spoken" &&
      // Else one sentence's translation would stand below two sentences.
      last.first.lacks === segment.lacks &&
      ((former && former.id === last.previousId) ||
        (last.acceptsContinuation && (former?.acceptsContinuation ?? true))) &&
      agree(last.side, side) &&
      agree(last.speakerId, speakerId) &&
      agree(last.language, language);
    if (!joins) {
      const bubble: Bubble = {
        id: segment.segmentId,
        previousId: former?.id,
        first: segment,
        memberIds: [segment.segmentId],
        speakerId,
        language,
        side,
        acceptsContinuation: isOpen,
      };
      this.#bubbles.push(bubble);
      return bubble;
    }
    last.memberIds.push(segment.segmentId);
    last.speakerId ??= speakerId;
    last.language ??= language;
    last.side ??= side;
    last.acceptsContinuation &&= isOpen;
    return last;
  }
}
