import { withinLimit } from "#/platform/scheduling/withinLimit";
import { NoSoundOutputError } from "./NoSoundOutputError";

/** Only browsers that let a page choose the output device also list it. */
async function isOutputMissing(): Promise<boolean> {
  if (!("setSinkId" in HTMLMediaElement.prototype)) return false;
  const devices = await navigator.mediaDevices.enumerateDevices();
  return !devices.some(({ kind }) => kind === "audiooutput");
}

/** Gives up after a while: without an output device or an allowing gesture, `resume` never settles. */
export async function resumeContext(context: AudioContext, longestMs: number): Promise<void> {
  try {
    await withinLimit(context.resume(), longestMs);
  } catch (error) {
    throw (await isOutputMissing()) ? new NoSoundOutputError() : error;
  }
}
