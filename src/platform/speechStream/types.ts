export type SpeechStreamOptions = {
  /** These three are for a player that sends the request itself. */
  endpoint: string;
  headers: Record<string, string>;
  body: string;
  /** Sends it by the app's own client. Where that one gives whole answers only, `fetch` gives those that have begun. */
  send: (
    signal: AbortSignal,
    fetch?: (address: string, request: RequestInit) => Promise<Response>,
  ) => Promise<Response>;
  playbackId: string;
  cacheKey: string;
  handsFreeAudioMode: boolean;
  speed: number;
};

/** Speaks a text while its speech is still arriving from the backend. */
export type SpeechStream = {
  /** Resolves at the end of the speech; rejects with the code "CANCELLED" after `cancel`. */
  play(options: SpeechStreamOptions): Promise<{ generated: boolean }>;
  cancel(): Promise<void>;
  /** Tells that the sound of a playback has begun. */
  onStarted(listener: (event: { playbackId: string }) => void): () => void;
};
