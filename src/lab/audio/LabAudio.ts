export interface ListeningOptions {
  /** 16 kHz PCM, with whether it holds speech where that was asked for. */
  onChunk(chunk: Uint8Array, speech?: boolean): void;
  /** What is heard while it doesn't count: how long, and how loud. */
  onOverheard(milliseconds: number, level: number): void;
  /** Tells speech from noise by a model on the device. */
  detectSpeech: boolean;
  /** It hears nothing any more. */
  onFailure(error: unknown): void;
}

/** The lab's microphone and loudspeaker. */
export interface LabAudio {
  /** Completes when it listens and has said so by its cue. */
  start(options: ListeningOptions): Promise<void>;
  /** Hands over what was heard to the last, and listens no longer. */
  finishListening(): Promise<void>;
  /** Lets go of everything, the microphone first. The cue is heard when somebody was listened to. */
  stop(withCue?: boolean): Promise<void>;
  /** The phone speaks or is about to, and what it hears doesn't count. */
  suppress(): Promise<void>;
  /** Listens again, reports that, and then plays the cue. */
  listenAgain(onListening: () => void): Promise<void>;
  /** 24 kHz PCM. */
  enqueue(clip: Uint8Array): Promise<void>;
  /** Completes when all of it has been heard. */
  finishPlayback(): Promise<void>;
  cancelPlayback(): Promise<void>;
}
