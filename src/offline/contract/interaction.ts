export type InteractionPhase =
  | "idle"
  | "initializing"
  | "listening"
  | "processing"
  | "playback"
  | "error";

/** Where the speech of a segment stands. */
export type SegmentPlaybackState =
  | "idle"
  | "queued"
  | "ready"
  | "playing"
  | "played"
  | "interrupted"
  | "failed";

/** How the language of a segment was settled. */
export type SegmentLanguageStatus = "confirmed" | "inferred" | "outsideSelection" | "unknown";
