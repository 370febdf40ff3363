import type { AudioCaptureFailure } from "./AudioCaptureError";

const refusals: Partial<Record<string, AudioCaptureFailure>> = {
  NotAllowedError: "denied",
  SecurityError: "denied",
  NotFoundError: "noMicrophone",
  // Where there is none, Safari says that none is as the app wants it.
  OverconstrainedError: "noMicrophone",
  NotReadableError: "taken",
};

/** Why the browser gives no microphone. */
export const refusalOf = (error: unknown): AudioCaptureFailure =>
  refusals[(error as Error).name] ?? "failed";
