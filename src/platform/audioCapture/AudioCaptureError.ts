/**
 * "taken": something else has the microphone, such as a call. "noSoundOutput": some browsers only listen where they
 * could also make a sound.
 */
export type AudioCaptureFailure = "denied" | "noMicrophone" | "taken" | "noSoundOutput" | "failed";

export class AudioCaptureError extends Error {
  readonly reason: AudioCaptureFailure;

  constructor(reason: AudioCaptureFailure, cause?: unknown) {
    super(`No audio from the microphone: ${reason}`, { cause });
    this.name = "AudioCaptureError";
    this.reason = reason;
  }
}
