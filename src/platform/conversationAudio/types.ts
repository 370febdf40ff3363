export type CaptureListener = (bytes: Uint8Array, amplitude: number) => void;

export type OverhearingListener = (ms: number, amplitude: number) => void;

export type PlaybackOptions = {
  speed?: number;
  /** Go on listening meanwhile. */
  preserveCapture?: boolean;
  useConcurrentPlaybackAudioMode?: boolean;
};

/**
 * The microphone and loudspeaker of a conversation: listens on while cues, files and streams are heard.
 * Every operation completes or fails.
 */
export type ConversationAudio = {
  /** Fails with an `AudioCaptureError` where there is no microphone to be had. */
  startCapture(options: { outboundAudioSuppressed: boolean }): Promise<void>;
  /** What was heard before it is handed on before it completes. */
  stopCapture(): Promise<void>;
  /** Like `stopCapture`, for audio that nobody needs. */
  cancelCapture(): Promise<void>;
  /** While true nothing that is heard is handed on: the phone itself speaks. */
  setOutboundAudioSuppressed(suppressed: boolean): Promise<void>;
  /**
   * Completes when the sound has been played to its end; fails with the cancellation error when it was cut short.
   * Takes what `audioPlayback` plays.
   */
  playGeneratedAudio(source: string, options: PlaybackOptions): Promise<void>;
  /** Completes when a microphone hears nothing of the cue any more: whatever is loud then is somebody's word. */
  playResumeListeningCue(options: { preserveCapture: boolean }): Promise<void>;
  playStopListeningCue(options: { situation: "stop-good" | "stop-bad" }): Promise<void>;
  /** Makes the device ready for speech that is played as it arrives, under the id of that playback. */
  beginStreamingPlayback(playbackId: string): Promise<void>;
  endStreamingPlayback(playbackId: string): Promise<void>;
  cancelPlayback(): Promise<void>;
  /** Holds neither capture nor playback afterwards, so that another one can take the device. */
  cleanup(): Promise<void>;
  /** Pieces of 16 kHz mono 16-bit PCM in the order heard, never empty, with their loudness. */
  onChunk(listener: CaptureListener): () => void;
  /** How loud it is while nothing is handed on. Some devices don't tell. */
  onOverheard(listener: OverhearingListener): () => void;
  /**
   * The microphone was taken away, as when a headset is unplugged, and another one is opened. What is said until the
   * promise resolves is missing. It never fails: where there is no other one, `onCaptureLost` tells.
   */
  onCaptureInterrupted(listener: (whenBack: Promise<void>) => void): () => void;
  /** The microphone was taken away for good (unplugged, a call, a withdrawn permission): nothing more is heard. */
  onCaptureLost(listener: () => void): () => void;
};

/** Plays 24 kHz mono 16-bit PCM as it arrives. */
export type PcmPlayback = {
  /** Opens a stream. Completes once it has played out after `finishPcmStream`, or was cancelled; fails when it was cut. */
  playPcmStream(streamId: string): Promise<void>;
  appendPcmStream(streamId: string, bytes: Uint8Array): Promise<void>;
  finishPcmStream(streamId: string): Promise<void>;
  cancelPcmStream(streamId: string): Promise<void>;
};
