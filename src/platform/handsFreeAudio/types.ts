export type HandsFreeChunk = {
  /** Base64 of 16 kHz mono 16-bit PCM. */
  chunk?: string;
  amplitude?: number;
};

/** Keeps listening through a conversation and speaks into it. Every operation completes or fails. */
export type HandsFreeAudio = {
  startCapture(options: { outboundAudioSuppressed: boolean }): Promise<void>;
  stopCapture(): Promise<void>;
  cancelCapture(): Promise<void>;
  setOutboundAudioSuppressed(suppressed: boolean): Promise<void>;
  /** Completes when the file has been played to its end. */
  playGeneratedAudio(
    path: string,
    options: { speed: number; preserveCapture?: boolean; useConcurrentPlaybackAudioMode?: boolean },
  ): Promise<void>;
  playResumeListeningCue(options: { preserveCapture: boolean }): Promise<void>;
  playStopListeningCue(options: { situation: "stop-good" | "stop-bad" }): Promise<void>;
  beginStreamingPlayback(playbackId: string): Promise<void>;
  endStreamingPlayback(playbackId: string): Promise<void>;
  cancelPlayback(): Promise<void>;
  cleanup(): Promise<void>;
  onChunk(listener: (chunk: HandsFreeChunk) => void): () => void;
};
