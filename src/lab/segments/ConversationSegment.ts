import type { SegmentLanguageStatus, SegmentPlaybackState } from "#/offline/contract/interaction";
import type { LinguisticInputType, SideIndex } from "#/offline/contract/labSettings";
import type { StageLatencies } from "#/offline/contract/stageOutput";

export interface SegmentLanguage {
  status: SegmentLanguageStatus;
  /** Undefined if unknown. */
  language?: string;
}

/** A sentence that was said or typed, with its translation and the state of its playback. */
export interface ConversationSegment {
  segmentId: string;
  /** 1 at first; grows with each new wording. */
  revision: number;
  turnId: string;
  side: SideIndex;
  language: SegmentLanguage;
  sourceText: string;
  input: LinguisticInputType;
  /** The text won't change any more. That of an interrupted sentence never becomes final. */
  sourceFinal: boolean;
  /** All work on its text is done. Only such segments can be played. */
  committed: boolean;
  playback: SegmentPlaybackState;
  /** Its place in the session's audio, for spoken ones. */
  offsetMs?: number;
  durationMs?: number;
  speakerId?: string;
  /** From 0, in the order in which the speakers of this interaction were first heard. */
  speakerIndex?: number;
  /** Whether the pipeline tells speakers apart. */
  speakerDiarization?: boolean;
  translation?: { text: string; language: string };
  /** What is missing for good: the rest of the sentence, or its translation. */
  lacks?: "end" | "translation";
  latencies?: StageLatencies;
  /** Segments with the same id are shown in one bubble. */
  bubbleId?: string;
}

/** Undefined if the language is unknown: such a segment is neither translated nor played. */
export const resolvedSegmentLanguage = ({ status, language }: SegmentLanguage): string =>
  (status === "confirmed" || status === "inferred") && language ? language : "";
