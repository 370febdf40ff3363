import { joinBytes } from "./frames";
import { BYTES_PER_SAMPLE } from "./samples";

/** Not a 16-bit WAV file, so it can only be played as a whole. */
export class NotWavError extends Error {}

const RIFF = 0x52494646;
const WAVE = 0x57415645;
const FORMAT = 0x666d7420;
const DATA = 0x64617461;
const PCM = 1;
const CHUNK_HEAD_BYTES = 8;

/** Reads the samples of a 16-bit WAV file while it arrives. Several channels are mixed into one. */
export class WavReader {
  sampleRate = 0;
  private channels = 0;
  /** Remaining bytes of sound; undefined until the header has been read. */
  private left: number | undefined;
  private held: Uint8Array = new Uint8Array(0);

  read(piece: Uint8Array): Float32Array<ArrayBuffer> {
    this.held = this.held.length === 0 ? piece : joinBytes([this.held, piece]);
    if (this.left === undefined) this.readHead();
    if (this.left === undefined) return new Float32Array(0);

    const frameBytes = this.channels * BYTES_PER_SAMPLE;
    const samples = new Float32Array(
      Math.floor(Math.min(this.held.length, this.left) / frameBytes),
    );
    const view = this.view();
    for (let frame = 0; frame < samples.length; frame += 1) {
      let sum = 0;
      for (let channel = 0; channel < this.channels; channel += 1)
        sum += view.getInt16(frame * frameBytes + channel * BYTES_PER_SAMPLE, true);
      samples[frame] = sum / this.channels / 32_768;
    }
    this.left -= samples.length * frameBytes;
    this.held = this.held.subarray(samples.length * frameBytes);
    return samples;
  }

  private view(): DataView {
    return new DataView(this.held.buffer, this.held.byteOffset, this.held.byteLength);
  }

  /** Does nothing until the whole header has arrived. */
  private readHead(): void {
    const view = this.view();
    if (view.byteLength < 12) return;
    if (view.getUint32(0) !== RIFF || view.getUint32(8) !== WAVE) throw new NotWavError();
    let at = 12;
    while (at + CHUNK_HEAD_BYTES <= view.byteLength) {
      const name = view.getUint32(at);
      const length = view.getUint32(at + 4, true);
      at += CHUNK_HEAD_BYTES;
      if (name === DATA) {
        if (this.channels === 0) throw new NotWavError();
        // A file that is streamed while it is generated has the length 0.
        this.left = length === 0 ? Infinity : length;
        this.held = this.held.subarray(at);
        return;
      }
      if (name === FORMAT && at + 16 <= view.byteLength) {
        if (view.getUint16(at, true) !== PCM || view.getUint16(at + 14, true) !== 16)
          throw new NotWavError();
        this.channels = view.getUint16(at + 2, true);
        this.sampleRate = view.getUint32(at + 4, true);
      }
      at += length + (length % 2);
    }
  }
}

/**
 * Fills in the length of a WAV file that was streamed with the length 0, which players would take for a file without
 * sound.
 */
export function fillInLength(sound: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> {
  const view = new DataView(sound.buffer, sound.byteOffset, sound.byteLength);
  if (view.byteLength < 12 || view.getUint32(0) !== RIFF || view.getUint32(8) !== WAVE)
    return sound;
  for (let at = 12; at + CHUNK_HEAD_BYTES <= view.byteLength;) {
    const length = view.getUint32(at + 4, true);
    if (view.getUint32(at) === DATA) {
      if (length === 0) view.setUint32(at + 4, view.byteLength - at - CHUNK_HEAD_BYTES, true);
      return sound;
    }
    at += CHUNK_HEAD_BYTES + length + (length % 2);
  }
  return sound;
}
