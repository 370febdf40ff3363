/*
 * Turns the bytes of a sound file into a buffer at the wanted sample rate. The header decides the
 * way: WAV samples are read, while other input goes to the MP3 reader, which only adds up the
 * duration and returns a tone of that length. Both return samples with their own rate, which are
 * then converted by linear interpolation. Input without a usable frame throws.
 */
import { readFileSync } from "node:fs";
import { AudioBufferHalf } from "./AudioBufferHalf";

const refuse = (): never => {
  throw new Error("Failed to decode any frames");
};

/** Converts the sample rate like the package. */
function resample(samples: Float32Array, from: number, to: number): Float32Array {
  if (from === to) return samples;
  // From 16,000 to 24,000 Hz, output 1 lies at place 0.67, two thirds of the way from sample 0 to
  // sample 1. Past the last sample, that sample is held.
  return Float32Array.from({ length: Math.floor((samples.length * to) / from) }, (_, index) => {
    const place = (index * from) / to;
    const before = Math.floor(place);
    const next = samples[before + 1] ?? samples[before]!;
    return samples[before]! + (next - samples[before]!) * (place - before);
  });
}

function readWav(bytes: Buffer): { samples: Float32Array; rate: number } {
  let channels = 1;
  let rate = 0;
  // Chunks follow the 12 bytes of the RIFF header, each with a four-letter name and a length.
  for (let at = 12; at + 8 <= bytes.length;) {
    const name = bytes.toString("latin1", at, at + 4);
    const length = bytes.readUInt32LE(at + 4);
    at += 8;
    if (name === "fmt ") {
      channels = bytes.readUInt16LE(at + 2);
      rate = bytes.readUInt32LE(at + 4);
    }
    if (name === "data") {
      // Only this value counts as an unknown length, as in a streamed file.
      const known = length === 0xffffffff ? Infinity : length;
      // The shorter of the stated and the available length counts, so a cut-off file gives what it
      // has. 1000 bytes of 16-bit stereo make 250 frames, of which the first channel is read.
      const frames = Math.floor(Math.min(known, bytes.length - at) / (2 * channels));
      if (frames === 0) return refuse();
      const samples = Float32Array.from(
        { length: frames },
        (_, frame) => bytes.readInt16LE(at + frame * 2 * channels) / 32_768,
      );
      return { samples, rate };
    }
    // Chunks are padded to an even length: 5 bytes occupy 6.
    at += length + (length % 2);
  }
  return refuse();
}

const MP3_RATES = [44_100, 48_000, 32_000];
const MP3_KBITS = {
  1: [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320],
  2: [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
};

/** A tone with the duration of the file, since MP3 isn't decoded here. Only the app's cues are MP3 files. */
function readMp3(bytes: Buffer): { samples: Float32Array; rate: number } {
  // The tag's size has seven bits in each byte: 0, 0, 2, 1 means 257.
  const tagBytes = bytes.subarray(6, 10).reduce((size, byte) => size * 128 + byte, 0);
  let at = bytes.toString("latin1", 0, 3) === "ID3" ? 10 + tagBytes : 0;
  let frames = 0;
  let rate = 0;
  let perFrame = 0;
  while (at + 4 <= bytes.length && bytes[at] === 0xff && (bytes[at + 1]! & 0xe0) === 0xe0) {
    const version = (bytes[at + 1]! >> 3) & 3;
    const slower = version === 3 ? 1 : version === 2 ? 2 : 4;
    const kbits = MP3_KBITS[version === 3 ? 1 : 2][bytes[at + 2]! >> 4] ?? 0;
    rate = (MP3_RATES[(bytes[at + 2]! >> 2) & 3] ?? refuse()) / slower;
    perFrame = version === 3 ? 1152 : 576;
    if (kbits === 0) return refuse();
    // Jumps to the next frame header. At 128 kbit/s and 44,100 Hz a version 1 frame has 417 bytes,
    // or 418 with padding.
    at += Math.floor((perFrame / 8) * ((kbits * 1000) / rate)) + ((bytes[at + 2]! >> 1) & 1);
    frames += 1;
  }
  if (frames === 0) return refuse();
  const tone = (_: unknown, index: number) => 0.3 * Math.sin((2 * Math.PI * 1000 * index) / rate);
  return { samples: Float32Array.from({ length: frames * perFrame }, tone), rate };
}

export function decode(bytes: Buffer, wantedRate: number): AudioBufferHalf {
  const isWav =
    bytes.toString("latin1", 0, 4) === "RIFF" && bytes.toString("latin1", 8, 12) === "WAVE";
  const { samples, rate } = isWav ? readWav(bytes) : readMp3(bytes);
  // A wanted rate of 0 keeps the file's own rate.
  return AudioBufferHalf.of(resample(samples, rate, wantedRate || rate), wantedRate || rate);
}

export const decodeFile = (file: string, rate: number) => decode(readFileSync(file), rate);
