/** "taken": something else has the microphone, such as a call. */
type AudioCaptureFailure = "denied" | "noMicrophone" | "taken" | "failed";

export class AudioCaptureError extends Error {
  readonly reason: AudioCaptureFailure;

  constructor(reason: AudioCaptureFailure, cause?: unknown) {
    super(`No audio from the microphone: ${reason}`, { cause });
    this.name = "AudioCaptureError";
    this.reason = reason;
  }
}
