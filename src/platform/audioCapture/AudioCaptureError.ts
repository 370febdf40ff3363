/**
 * "taken": another app uses the microphone, such as a call. "noSoundOutput": some browsers record only on a device that
 * can also play sound.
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
