/*
 * Feeds computed tones through `createRecording` and checks the chunks that come out, their
 * loudness and the WAV file. `record` plays the device: it pushes the samples in small blocks,
 * finishes, and returns the chunks along with their joined 16-bit values.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { files } from "#/platform/files";
import { pcmLevel, toPcm } from "#/platform/pcm/samples";
import { createRecording } from "./recording";
import type { AudioChunk } from "./types";

/**
 * The expected 16,000 values below rest on this being one second.
 */
const seconds = 1;

function tone(frequency: number, rate: number, amplitude = 0.5): Float32Array {
  return Float32Array.from(
    { length: rate * seconds },
    (_, index) => amplitude * Math.sin((2 * Math.PI * frequency * index) / rate),
  );
}

async function record(samples: Float32Array, rate: number, chunkMs = 100, wavPath?: string) {
  const chunks: AudioChunk[] = [];
  const recording = createRecording({ chunkMs, wavPath, onChunk: (chunk) => chunks.push(chunk) });
  // Blocks of 441 samples don't line up with the chunks, so the recording has to carry remainders
  // over.
  for (let start = 0; start < samples.length; start += 441)
    recording.push(samples.subarray(start, start + 441), rate);
  await recording.finish();
  // Reads the whole buffer behind each chunk, so it relies on no chunk being a view of a larger
  // one.
  const values = chunks.flatMap(({ pcm }) => Array.from(new Int16Array(pcm.buffer)));
  return { chunks, values };
}

/**
 * Root mean square as a share of full scale, unlike `pcmLevel`: a sine of amplitude 0.5 gives
 * about 0.354.
 */
const loudness = (values: number[]) =>
  Math.sqrt(values.reduce((sum, value) => sum + value * value, 0) / values.length) / 32_768;

// Covers a rate that must be raised, one that fits, one with an uneven ratio (44,100 / 16,000 =
// 2.75625) and one with exactly 3.
describe.each([8000, 16_000, 44_100, 48_000])("a device at %i Hz", (rate) => {
  it("keeps a voice's tone in place, length and strength", async () => {
    const { values } = await record(tone(440, rate), rate);
    expect(values.length).toBeGreaterThanOrEqual(16_000);
    // The end may be filled up, but by less than 320 samples, which is 20 ms.
    expect(values.length).toBeLessThan(16_000 + 320);
    // Leaves out both edges, where the tone starts and stops abruptly. Adding 200 to the index
    // restores the tone's phase, so even a small delay would show as an error.
    const worst = values
      .slice(200, 15_800)
      .reduce(
        (most, value, index) =>
          Math.max(
            most,
            Math.abs(value / 32_768 - 0.5 * Math.sin((2 * Math.PI * 440 * (index + 200)) / 16_000)),
          ),
        0,
      );
    expect(worst).toBeLessThan(0.005);
  });
});

// At 16 kHz nothing above 8 kHz can be kept. Unfiltered, 11 kHz would reappear at 16 - 11 = 5 kHz.
it("keeps tones above the new band from folding into speech", async () => {
  const { values } = await record(tone(11_000, 48_000), 48_000);
  expect(loudness(values)).toBeLessThan(0.002);
});

it("gives chunks of the asked length and loses no last syllable", async () => {
  const { chunks } = await record(tone(300, 16_000).subarray(0, 1000), 16_000, 20);
  // 20 ms are 320 samples or 640 bytes. 1000 samples fill three chunks, and the remaining 40 still
  // come as a fourth of full length.
  expect(chunks.map(({ pcm }) => pcm.length)).toEqual([640, 640, 640, 640]);
  const { chunks: bounded } = await record(tone(300, 16_000), 16_000, 5000);
  // 5000 ms were asked for, but a chunk ends at 6400 bytes, which is 200 ms.
  expect(bounded[0]?.pcm.length).toBe(6400);
});

// For the steady 300, the root mean square of 300 divided by √3 is 173.2. Full scale reaches the
// cap: √(300,000,000 / 640) = 684.7.
it.each([
  ["a steady 300", Array<number>(640).fill(300 / 32_767), 173.2],
  ["full scale", Array<number>(640).fill(-1), 684.7],
  ["nothing", [], 0],
])("measures the loudness of %s", (_case, samples, level) => {
  expect(pcmLevel(toPcm(samples))).toBeCloseTo(level, 1);
});

describe("the WAV file", () => {
  const path = "/temporary/turn.wav";
  // A file left by the test before would make the check for a missing file fail.
  beforeEach(() => files.remove(path));

  it("holds the chunks behind a header that says what they are", async () => {
    const { chunks } = await record(tone(440, 48_000), 48_000, 100, path);
    const wav = await files.read(path);
    const view = new DataView(wav.buffer);
    const length = chunks.reduce((sum, { pcm }) => sum + pcm.length, 0);
    expect(new TextDecoder().decode(wav.subarray(0, 4))).toBe("RIFF");
    expect([
      view.getUint32(4, true),
      view.getUint32(24, true),
      view.getUint32(28, true),
      view.getUint16(34, true),
      view.getUint32(40, true),
    ]).toEqual([36 + length, 16_000, 32_000, 16, length]);
    expect(Buffer.compare(wav.subarray(44), Buffer.concat(chunks.map(({ pcm }) => pcm)))).toBe(0);
  });

  it("isn't written for a cancelled recording", async () => {
    const recording = createRecording({ wavPath: path, onChunk: () => {} });
    recording.push(tone(440, 16_000), 16_000);
    recording.cancel();
    // Finishing after a cancel must still resolve, and must not write the file after all.
    await recording.finish();
    expect(await files.exists(path)).toBe(false);
  });
});
