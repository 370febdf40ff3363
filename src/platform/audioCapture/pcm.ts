/**
 * Converts samples between -1 and 1 to 16-bit little-endian PCM, measures the loudness of such
 * bytes and joins them into a WAV file. The functions share no state, only the sample format.
 */
export const SAMPLE_RATE = 16_000;
const BYTES_PER_SAMPLE = 2;
const WAV_HEADER_BYTES = 44;

/** Loudness of 16-bit samples: their root mean square divided by √3, capped so that shouting doesn't outweigh speech. */
export function pcmLevel(pcm: Uint8Array): number {
  const count = pcm.byteLength / BYTES_PER_SAMPLE;
  if (count === 0) return 0;
  const view = new DataView(pcm.buffer, pcm.byteOffset, pcm.byteLength);
  let squares = 0;
  for (let offset = 0; offset + 1 < pcm.byteLength; offset += BYTES_PER_SAMPLE) {
    squares += view.getInt16(offset, true) ** 2;
  }
  // The cap applies to the sum, so the highest level depends on the length: 684.7 for 640 samples,
  // but 433.0 for 1600.
  return Math.sqrt(Math.min(squares / 3, 300_000_000) / count);
}

export function toPcm(samples: ArrayLike<number>): Uint8Array<ArrayBuffer> {
  const pcm = new Uint8Array(samples.length * BYTES_PER_SAMPLE);
  const view = new DataView(pcm.buffer);
  for (let index = 0; index < samples.length; index += 1) {
    // Louder samples are clipped, since `setInt16` would wrap them round to the opposite sign. The
    // two factors differ because the range is uneven: -1 gives -32768 and 1 gives 32767.
    const value = Math.max(-1, Math.min(1, samples[index]!));
    view.setInt16(
      index * BYTES_PER_SAMPLE,
      Math.round(value * (value < 0 ? 32_768 : 32_767)),
      true,
    );
  }
  return pcm;
}

/**
 * The chunks must be mono 16-bit PCM at `sampleRate`, because the header says so without checking.
 */
export function toWav(chunks: Uint8Array[], sampleRate = SAMPLE_RATE): Uint8Array<ArrayBuffer> {
  const length = chunks.reduce((total, chunk) => total + chunk.length, 0);
  const wav = new Uint8Array(WAV_HEADER_BYTES + length);
  const view = new DataView(wav.buffer);
  const mark = (offset: number, text: string) => wav.set(new TextEncoder().encode(text), offset);
  mark(0, "RIFF");
  // Counts everything after the first 8 bytes: 36 bytes of header and the samples.
  view.setUint32(4, WAV_HEADER_BYTES - 8 + length, true);
  mark(8, "WAVEfmt ");
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, sampleRate, true);
  view.setUint32(28, sampleRate * BYTES_PER_SAMPLE, true);
  view.setUint16(32, BYTES_PER_SAMPLE, true);
  view.setUint16(34, 8 * BYTES_PER_SAMPLE, true);
  mark(36, "data");
  view.setUint32(40, length, true);
  let offset = WAV_HEADER_BYTES;
  for (const chunk of chunks) {
    wav.set(chunk, offset);
    offset += chunk.length;
  }
  return wav;
}
