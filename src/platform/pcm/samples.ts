// All PCM data here has 16-bit little-endian samples and one channel.

/** Of all recorded sound. */
export const SAMPLE_RATE = 16_000;
export const BYTES_PER_SAMPLE = 2;
export const BYTES_PER_MS = (SAMPLE_RATE * BYTES_PER_SAMPLE) / 1000;

/** Loudness: the root mean square divided by √3, with a limit that many voices exceed (685 for 40 ms). */
export const pcmLevel = (pcm: Uint8Array): number => loudnessOf(pcm, 300_000_000);

/** Like `pcmLevel`, but without the limit, to compare voices. */
export function loudnessOf(pcm: Uint8Array, most = Infinity): number {
  const count = pcm.byteLength / BYTES_PER_SAMPLE;
  if (count === 0) return 0;
  const view = new DataView(pcm.buffer, pcm.byteOffset, pcm.byteLength);
  let squares = 0;
  for (let offset = 0; offset + 1 < pcm.byteLength; offset += BYTES_PER_SAMPLE) {
    squares += view.getInt16(offset, true) ** 2;
  }
  return Math.sqrt(Math.min(squares / 3, most) / count);
}

/** A higher `pcmLevel` counts as speech. */
export const LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD = 150;
/** A "No" lasts longer, most clicks and knocks don't. */
export const SHORTEST_WORD_MS = 100;

export function toPcm(samples: ArrayLike<number>): Uint8Array<ArrayBuffer> {
  const pcm = new Uint8Array(samples.length * BYTES_PER_SAMPLE);
  const view = new DataView(pcm.buffer);
  for (let index = 0; index < samples.length; index += 1) {
    const value = Math.max(-1, Math.min(1, samples[index]!));
    view.setInt16(
      index * BYTES_PER_SAMPLE,
      Math.round(value * (value < 0 ? 32_768 : 32_767)),
      true,
    );
  }
  return pcm;
}

export function fromPcm(pcm: Uint8Array): Float32Array<ArrayBuffer> {
  const view = new DataView(pcm.buffer, pcm.byteOffset, pcm.byteLength);
  const samples = new Float32Array(Math.floor(pcm.byteLength / BYTES_PER_SAMPLE));
  for (let index = 0; index < samples.length; index += 1)
    samples[index] = view.getInt16(index * BYTES_PER_SAMPLE, true) / 32_768;
  return samples;
}

/** The duration of PCM data at `SAMPLE_RATE`. */
export function millisecondsOf(chunks: Uint8Array[]): number {
  const bytes = chunks.reduce((total, { length }) => total + length, 0);
  return (bytes / BYTES_PER_SAMPLE / SAMPLE_RATE) * 1000;
}
