/*
 * Makes a faded sine tone as a WAV file, with the pitch derived from the seed, so the same text
 * gives the same sound.
 */
import { createHash } from "node:crypto";
import { toWav } from "../../src/platform/pcm/wav";

/** The length in milliseconds of the tone that replaces a spoken text. */
export function toneLength(text: string): number {
  // Counts code points: 3 give the minimum of 400 ms, 19 give 1140, and 100 or more give 6000.
  return Math.min(6000, Math.max(400, 60 * [...text].length));
}

export function tone(seed: string, milliseconds: number, sampleRate = 16000): Buffer {
  // Between 220 and 879 Hz.
  const pitch = 220 + (createHash("sha256").update(seed).digest().readUInt16LE(0) % 660);
  const samples = Math.round((milliseconds * sampleRate) / 1000);
  const fade = sampleRate / 100;
  const pcm = Buffer.alloc(samples * 2);
  for (let n = 0; n < samples; n++) {
    // Rises and falls over 10 ms, which avoids clicks at both ends.
    const volume = 8000 * Math.min(1, n / fade, (samples - 1 - n) / fade);
    pcm.writeInt16LE(Math.round(volume * Math.sin((2 * Math.PI * pitch * n) / sampleRate)), n * 2);
  }
  return Buffer.from(toWav([pcm], sampleRate).buffer);
}
