/*
 * Cuts packets of PCM into frames and judges whether they are loud. The function from
 * `createFrames` keeps the bytes left over from one packet and puts them before the next, so each
 * stream needs its own.
 */
import { base64ToUint8Array } from "#/platform/pcm/base64";
import { joinBytes, splitPcmFrames } from "#/platform/pcm/frames";
import { LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD, pcmLevel } from "#/platform/pcm/samples";
import type { StandInModel } from "./StandInModel";

export const isLoud = (frame: Uint8Array): boolean =>
  pcmLevel(frame) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;

/** Splits a stream into frames of 20 ms, whatever the size of its packets. */
export function createFrames(): (pcm: string) => Uint8Array[] {
  let rest: Uint8Array = new Uint8Array();
  return (pcm) => {
    const { frames, remainder } = splitPcmFrames(joinBytes([rest, base64ToUint8Array(pcm)]));
    rest = remainder;
    return frames;
  };
}

/** Treats every loud sound as speech. */
export function voiceDetector(): StandInModel {
  let cut = createFrames();
  let speech = false;
  return {
    reset: () => {
      cut = createFrames();
      speech = false;
    },
    process: ({ pcm }: { pcm: string }) => {
      const frames = cut(pcm);
      // A packet that completes no frame leaves the last answer standing; otherwise one loud frame
      // is enough.
      if (frames.length > 0) speech = frames.some(isLoud);
      return { speech };
    },
  };
}
