import type { Culture, Id } from "#/services/records";

/** "generatingAudio": speech was asked for, nothing can be heard yet. */
export type GeneratedAudioStatus = "idle" | "generatingAudio" | "playingAudio";

/** One text to be spoken by a machine voice. */
export interface StreamingTtsRequest {
  /** The control that asks. */
  playbackId: string;
  /** Equal keys mean equal sound. */
  requestKey: string;
  text: string;
  /** The dialect that speaks. */
  cultureCode: Culture;
  organizationId?: Id;
  /** Of the hands-free conversation. */
  clientSessionId?: string;
  speed?: number;
  suppressTrailingSilence?: boolean;
  /** The speech can be heard. */
  onPlaybackStart?: () => void;
}
