import type { Culture, Id } from "#/services/records";

/** "generatingAudio": the speech was requested, but isn't audible yet. */
export type GeneratedAudioStatus = "idle" | "generatingAudio" | "playingAudio";

/** One text to be spoken by a machine voice. */
export interface StreamingTtsRequest {
  /** Identifies the control that plays it. */
  playbackId: string;
  /** Cache key: equal keys mean equal speech. */
  requestKey: string;
  text: string;
  /** The dialect of the voice. */
  cultureCode: Culture;
  organizationId?: Id;
  /** Of the hands-free conversation. */
  clientSessionId?: string;
  speed?: number;
  suppressTrailingSilence?: boolean;
  /** Called when the speech becomes audible. */
  onPlaybackStart?: () => void;
}
