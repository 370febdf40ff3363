export type CaptureListener = (bytes: Uint8Array, amplitude: number) => void;

export type OverhearingListener = (ms: number, amplitude: number) => void;

export type PlaybackOptions = {
  speed?: number;
  /** Doesn't mute the microphone during the sound. */
  preserveCapture?: boolean;
  useConcurrentPlaybackAudioMode?: boolean;
};

/** Microphone and loudspeaker of a conversation. The microphone stays open while the phone plays sounds. */
export type ConversationAudio = {
  /** Fails with an `AudioCaptureError` if no microphone can be opened. */
  startCapture(options: { outboundAudioSuppressed: boolean }): Promise<void>;
  /** Closes the microphone. `onChunk` gets the last sound before this completes. */
  stopCapture(): Promise<void>;
  /** Closes the microphone and drops its last sound. */
  cancelCapture(): Promise<void>;
  /** Mutes the microphone: `onChunk` gets no sound. */
  setOutboundAudioSuppressed(suppressed: boolean): Promise<void>;
  /**
   * Completes at the end of the sound, and fails with the cancellation error if it is cut short. Takes the same sources
   * as `audioPlayback`.
   */
  playGeneratedAudio(source: string, options: PlaybackOptions): Promise<void>;
  /** Completes once the cue's echo has faded, so that loud sound from then on is speech. */
  playResumeListeningCue(options: { preserveCapture: boolean }): Promise<void>;
  playStopListeningCue(options: { situation: "stop-good" | "stop-bad" }): Promise<void>;
  /** Prepares the device for speech that is played as it arrives. */
  beginStreamingPlayback(playbackId: string): Promise<void>;
  endStreamingPlayback(playbackId: string): Promise<void>;
  cancelPlayback(): Promise<void>;
  /** Releases microphone and loudspeaker for other parts of the app. */
  cleanup(): Promise<void>;
  /** Pieces of 16 kHz mono 16-bit PCM in the order heard, never empty, with their loudness. */
  onChunk(listener: CaptureListener): () => void;
  /** Gets the loudness while the microphone is muted. The native module doesn't report it. */
  onOverheard(listener: OverhearingListener): () => void;
  /**
   * The microphone is gone, as when a headset is unplugged, and another one is opened. Sound is missing until the
   * promise resolves. It never rejects: if there is no other microphone, `onCaptureLost` is called.
   */
  onCaptureInterrupted(listener: (whenBack: Promise<void>) => void): () => void;
  /** The microphone is gone for good (unplugged, a call, a withdrawn permission). */
  onCaptureLost(listener: () => void): () => void;
};

/** Plays 24 kHz mono 16-bit PCM as it arrives. */
export type PcmPlayback = {
  /** Completes when the finished stream has played to its end or is cancelled. Fails if another sound cuts it short. */
  playPcmStream(streamId: string): Promise<void>;
  appendPcmStream(streamId: string, bytes: Uint8Array): Promise<void>;
  finishPcmStream(streamId: string): Promise<void>;
  cancelPcmStream(streamId: string): Promise<void>;
};
