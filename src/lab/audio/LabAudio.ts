export interface ListeningOptions {
  /** 16 kHz PCM, and with `detectSpeech` whether it contains speech. */
  onChunk(chunk: Uint8Array, speech?: boolean): void;
  /** Length and loudness of sound that came while the microphone was muted. */
  onOverheard(milliseconds: number, level: number): void;
  /** Distinguishes speech from noise by a model on the device. */
  detectSpeech: boolean;
  /** The microphone has stopped. */
  onFailure(error: unknown): void;
}

/** The lab's microphone and loudspeaker. */
export interface LabAudio {
  /** Completes when the microphone is open and its cue was played. */
  start(options: ListeningOptions): Promise<void>;
  /** Delivers the last sound and closes the microphone. */
  finishListening(): Promise<void>;
  /** Releases everything, the microphone first. The cue is played only if the microphone was open. */
  stop(withCue?: boolean): Promise<void>;
  /** Mutes the microphone, since the phone is about to speak. */
  suppress(): Promise<void>;
  /** Unmutes the microphone, calls `onListening`, then plays the cue. */
  listenAgain(onListening: () => void): Promise<void>;
  /** 24 kHz PCM. */
  enqueue(clip: Uint8Array): Promise<void>;
  /** Completes when all clips were played. */
  finishPlayback(): Promise<void>;
  cancelPlayback(): Promise<void>;
}
