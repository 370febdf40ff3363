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
   * The microphone is gone (unplugged, a call, a withdrawn permission), or sound is missing. `stop` still gives the
   * recording, and may itself find a hole at its end. `isTaken`: a call or another app uses the audio, so no other
   * microphone can be opened.
   */
  onInterrupted?: (isTaken: boolean) => void;
};

export type Capture = {
  /** Gives the last chunk, writes the WAV file and releases the microphone. */
  stop(): Promise<void>;
  /** Releases the microphone and drops the recording. */
  cancel(): Promise<void>;
};

export type AudioCapture = {
  permission(): Promise<MicrophonePermission>;
  requestPermission(): Promise<MicrophonePermission>;
  /** Makes a later start quicker. */
  preload(): void;
  /**
   * Resolves when the sound comes without holes, so that no later word is lost without a notice. With an iPhone's
   * wireless headset that takes up to 3 seconds. Rejects with an `AudioCaptureError`.
   */
  start(options: CaptureOptions): Promise<Capture>;
};
