export type InteractionPhase =
  | "idle"
  | "initializing"
  | "listening"
  | "processing"
  | "playback"
  | "error";

/** The state of a segment's speech output. */
export type SegmentPlaybackState =
  | "idle"
  | "queued"
  | "ready"
  | "playing"
  | "played"
  | "interrupted"
  | "failed";

/** How a segment's language was determined. */
export type SegmentLanguageStatus = "confirmed" | "inferred" | "outsideSelection" | "unknown";
