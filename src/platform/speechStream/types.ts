export type SpeechStreamOptions = {
  endpoint: string;
  headers: Record<string, string>;
  body: string;
  /** The same request by the app's own client, for browsers: there an answer is handed over when it has only begun. */
  send: (signal: AbortSignal) => Promise<Response>;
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
