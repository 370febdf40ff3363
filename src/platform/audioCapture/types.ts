/** "denied": the system won't ask again. "undetermined": it may still be asked. */
export type MicrophonePermission = "granted" | "denied" | "undetermined" | "unavailable";

export type AudioChunk = {
  /** Signed 16-bit little-endian samples, 16,000 a second, one channel. */
  pcm: Uint8Array<ArrayBuffer>;
  /** Loudness on the scale of `pcmLevel`. */
  level: number;
};

export type CaptureOptions = {
  onChunk: (chunk: AudioChunk) => void;
  /** Length of a chunk, 20 to 200 ms; 100 when not given. */
  chunkMs?: number;
  /** Cancels a start that is under way. */
  signal?: AbortSignal;
  /** Writes the whole recording there as a WAV file when it is stopped. */
  wavPath?: string;
  /**
   * The microphone was taken away (unplugged, a call, a withdrawn permission), or words are missing. `stop` still gives
   * what was heard, and may find only then that its end has a hole. `isTaken`: a call or another app has it, so that
   * there is no other microphone to go over to.
   */
  onInterrupted?: (isTaken: boolean) => void;
};

export type Capture = {
  /** Hands over the last chunk, writes the WAV file and lets go of the microphone. */
  stop(): Promise<void>;
  /** Lets go of the microphone and forgets what was heard. */
  cancel(): Promise<void>;
};

export type AudioCapture = {
  permission(): Promise<MicrophonePermission>;
  requestPermission(): Promise<MicrophonePermission>;
  /** Makes a later start quicker. */
  preload(): void;
  /**
   * Resolves when the microphone runs evenly, so that nothing of what is said from then on gets lost unnoticed; with an
   * iPhone's wireless headset that takes up to 3 seconds. Rejects with an `AudioCaptureError`.
   */
  start(options: CaptureOptions): Promise<Capture>;
};
