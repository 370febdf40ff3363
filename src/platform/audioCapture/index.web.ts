import { refusalOf } from "./refusalOf";
import type { AudioCapture, MicrophonePermission } from "./types";

export { AudioCaptureError } from "./AudioCaptureError";

const loadCapture = () => import("./browserCapture");

async function permission(): Promise<MicrophonePermission> {
  if (!navigator.mediaDevices) return "unavailable";
  try {
    const { state } = await navigator.permissions.query({ name: "microphone" });
    return state === "prompt" ? "undetermined" : state;
  } catch {
    // Not every browser knows this permission's name.
    return "undetermined";
  }
}

export const audioCapture = {
  permission,
  requestPermission: async () => {
    if (!navigator.mediaDevices) return "unavailable";
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      for (const track of stream.getTracks()) track.stop();
      return "granted";
    } catch (error) {
      const refusal = refusalOf(error);
      if (refusal === "noMicrophone") return "unavailable";
      // Allowed, but another app uses the microphone. `start` reports that.
      if (refusal === "taken") return "granted";
      // If the user closed the question without an answer, the browser may ask again.
      return (await permission()) === "undetermined" ? "undetermined" : "denied";
    }
  },
  preload: () => void loadCapture().catch(() => undefined),
  start: async (options) => (await loadCapture()).startCapture(options),
} satisfies AudioCapture;
