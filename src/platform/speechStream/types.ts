import type { VoiceTurn } from "#/platform/voice/voice";

/** How to ask the backend for a text's speech. */
export interface SpeechRequest {
  /** Sends it by the app's own client. Where that one gives whole answers only, `fetch` gives those that have begun. */
  send(
    signal: AbortSignal,
    fetch?: (address: string, request: RequestInit) => Promise<Response>,
  ): Promise<Response>;
  /** For a player that sends it itself. */
  describe(): Promise<{ endpoint: string; headers: Record<string, string>; body: string }>;
}

export type SpeechStreamOptions = {
  request: SpeechRequest;
  playbackId: string;
  /** Equal keys mean equal sound. */
  cacheKey: string;
  speed: number;
  /** The speech can be heard. */
  onStarted: () => void;
  /** Takes the whole sound once it has arrived, and gives what `audioPlayback` plays. Some players keep it themselves. */
  keep(sound: Uint8Array<ArrayBuffer>): Promise<string>;
};

/** Speaks a text while its speech is still arriving from the backend. */
export type SpeechStream = {
  /**
   * Resolves at the end of the speech, and fails with the cancellation error when its turn ends. `generated`: the
   * backend made new speech for it.
   */
  play(options: SpeechStreamOptions, turn: VoiceTurn): Promise<{ generated: boolean }>;
};
