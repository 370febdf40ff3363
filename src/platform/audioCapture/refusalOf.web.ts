import type { AudioCaptureFailure } from "./AudioCaptureError";

const refusals: Partial<Record<string, AudioCaptureFailure>> = {
  NotAllowedError: "denied",
  SecurityError: "denied",
  NotFoundError: "noMicrophone",
  // Safari's error if there is no microphone at all.
  OverconstrainedError: "noMicrophone",
  NotReadableError: "taken",
};

/** Why the browser gives no microphone. */
export const refusalOf = (error: unknown): AudioCaptureFailure =>
  refusals[(error as Error).name] ?? "failed";
