import type { VoiceTurn } from "#/platform/voice/voice";

/** Requests a text's speech from the backend. */
export interface SpeechRequest {
  /** Sends the request with the backend client. `fetch` replaces the client's own where that can't stream. */
  send(
    signal: AbortSignal,
    fetch?: (address: string, request: RequestInit) => Promise<Response>,
  ): Promise<Response>;
  /** Describes the request for a native player, which sends it itself. */
  describe(): Promise<{ endpoint: string; headers: Record<string, string>; body: string }>;
}

export type SpeechStreamOptions = {
  request: SpeechRequest;
  playbackId: string;
  /** Equal keys stand for the same sound. */
  cacheKey: string;
  speed: number;
  onStarted: () => void;
  /** Stores the complete sound and returns a source for `audioPlayback`. The native player stores sounds itself. */
  keep(sound: Uint8Array<ArrayBuffer>): Promise<string>;
};

/** Speaks a text while its speech is still arriving from the backend. */
export type SpeechStream = {
  /**
   * Resolves at the end of the speech. Rejects with the cancellation error when the turn ends. `generated`: the backend
   * generated new speech.
   */
  play(options: SpeechStreamOptions, turn: VoiceTurn): Promise<{ generated: boolean }>;
};
