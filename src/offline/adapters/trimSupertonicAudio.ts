import { base64ToUint8Array, uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes } from "#/platform/pcm/frames";

const WINDOW = 240;
/** How many samples are searched from each end. */
const SEARCHED = 48_000;
/** How many silent samples stay next to the speech. */
const KEPT_SILENCE = 1800;
const SHORTEST_TRIMMED_SILENCE = 3600;
const FADE = 120;
const PIECE_BYTES = 4800;
/** −55 dB of full scale, squared. */
const QUIET_POWER = (32_768 * 10 ** (-55 / 20)) ** 2;
/** −45 dB of full scale. */
const QUIET_PEAK = 32_768 * 10 ** (-45 / 20);

/** Removes the silence that the model adds where a sentence was split, so that the sentence sounds whole. */
export function trimSupertonicAudio(
  chunks: string[],
  continuesBefore: boolean,
  continuesAfter: boolean,
): string[] {
  if (!continuesBefore && !continuesAfter) return chunks;
  const bytes = joinBytes(chunks.map(base64ToUint8Array));
  if (bytes.length % 2 !== 0) throw new Error("offline_modelIncompatible");
  const samples = new Int16Array(bytes.buffer);
  const start = continuesBefore ? silenceOf(samples) : 0;
  const end = samples.length - (continuesAfter ? silenceOf(samples.slice().reverse()) : 0);
  if (start === 0 && end === samples.length) return chunks;
  for (let step = 0; step < FADE; step += 1) {
    if (start > 0) fade(samples, start + step, step);
    if (end < samples.length) fade(samples, end - 1 - step, step);
  }
  const kept = bytes.subarray(start * 2, end * 2);
  return Array.from({ length: Math.ceil(kept.length / PIECE_BYTES) }, (_, index) =>
    uint8ArrayToBase64(kept.subarray(index * PIECE_BYTES, (index + 1) * PIECE_BYTES)),
  );
}

function fade(samples: Int16Array, at: number, step: number): void {
  samples[at] = Math.round((samples[at]! * step) / FADE);
}

/** How many samples to remove at the start. 0 if no speech was found. */
function silenceOf(samples: Int16Array): number {
  const searched = Math.min(SEARCHED, Math.floor(samples.length / 2));
  for (let at = 0; at + WINDOW <= searched; at += WINDOW)
    if (holdsSound(samples.subarray(at, at + WINDOW)))
      return at >= SHORTEST_TRIMMED_SILENCE ? at - KEPT_SILENCE : 0;
  return 0;
}

function holdsSound(window: Int16Array): boolean {
  let power = 0;
  for (const sample of window) {
    if (Math.abs(sample) > QUIET_PEAK) return true;
    power += sample * sample;
  }
  return power / window.length > QUIET_POWER;
}
