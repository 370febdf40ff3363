/*
 * Puts a 44-byte header before the joined chunks, which makes them a WAV file with one channel.
 * The chunks are copied unchanged, so they must already hold 16-bit little-endian samples at the
 * given rate.
 */
import { joinBytes } from "./frames";
import { BYTES_PER_SAMPLE, SAMPLE_RATE } from "./samples";

const WAV_HEADER_BYTES = 44;

export function toWav(chunks: Uint8Array[], sampleRate = SAMPLE_RATE): Uint8Array<ArrayBuffer> {
  const length = chunks.reduce((total, chunk) => total + chunk.length, 0);
  const wav = new Uint8Array(WAV_HEADER_BYTES + length);
  const view = new DataView(wav.buffer);
  const mark = (offset: number, text: string) => wav.set(new TextEncoder().encode(text), offset);
  mark(0, "RIFF");
  // Counts what follows this field: 640 bytes of sound give 676.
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
  wav.set(joinBytes(chunks), WAV_HEADER_BYTES);
  return wav;
}
