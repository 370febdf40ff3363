import { createResampler } from "../../src/platform/pcm/resampler";
import { fromPcm, toPcm } from "../../src/platform/pcm/samples";
import { samplesOf } from "./wav";

/** The samples of a WAV file, converted to this rate. */
export function pcmAt(rate: number, wav: Buffer): Buffer {
  const resampler = createResampler(wav.readUInt32LE(24), rate);
  const parts = [resampler.push(fromPcm(samplesOf(wav))), resampler.finish()];
  return Buffer.concat(parts.map((part) => toPcm(part)));
}
