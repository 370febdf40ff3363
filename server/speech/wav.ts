import { HANDS_FREE_PCM_FRAME_SIZE_BYTES } from "../../src/platform/pcm/frames";
import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD, pcmLevel } from "../../src/platform/pcm/samples";

export const frameBytes = HANDS_FREE_PCM_FRAME_SIZE_BYTES;

/** Whether a sound counts as speech, measured as in the app. */
export const isLoud = (pcm: Buffer): boolean =>
  pcmLevel(pcm) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;

/** Whether the sound is a cue or an alarm instead of speech. In a pure tone, each sample can be computed from its neighbours. */
export function isTone(pcm: Buffer): boolean {
  let [samples, bends, both] = [0, 0, 0];
  for (let at = 2; at + 4 <= pcm.length; at += 2) {
    const sample = pcm.readInt16LE(at);
    const bend = pcm.readInt16LE(at - 2) - 2 * sample + pcm.readInt16LE(at + 2);
    samples += sample * sample;
    bends += bend * bend;
    both += sample * bend;
  }
  return both * both > 0.8 * samples * bends;
}

/** The samples of a WAV file; empty if there are none. */
export function samplesOf(wav: Buffer): Buffer {
  if (wav.toString("latin1", 0, 4) !== "RIFF" || wav.toString("latin1", 8, 12) !== "WAVE")
    return Buffer.alloc(0);
  for (let at = 12; at + 8 <= wav.length;) {
    const length = wav.readUInt32LE(at + 4);
    const start = at + 8;
    // A streamed file has the length 0 or the highest possible one.
    if (wav.toString("latin1", at, at + 4) === "data")
      return wav.subarray(start, length ? start + length : undefined);
    at = start + length + (length % 2);
  }
  return Buffer.alloc(0);
}
