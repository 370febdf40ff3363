/*
 * Samples pass through a resampler into `waiting`, from which full chunks are cut, turned into PCM
 * and handed to `onChunk`; with a `wavPath` they are also kept for the file. `finish` flushes the
 * rest and writes the file, while `cancel` drops everything. After either, `push` and `finish` do
 * nothing.
 */
import { files } from "#/platform/files";
import { pcmLevel, SAMPLE_RATE, toPcm } from "#/platform/pcm/samples";
import { toWav } from "#/platform/pcm/wav";
import { createResampler, type Resampler } from "#/platform/pcm/resampler";
import type { CaptureOptions } from "./types";

const MIN_CHUNK_MS = 20;
const MAX_CHUNK_MS = 200;

/** Turns a device's samples, of any rate and number, into the requested chunks and WAV file. */
export function createRecording({ onChunk, wavPath, chunkMs = 100 }: CaptureOptions) {
  // At 16,000 samples a second, the default 100 ms gives 1600 samples; a request for 5 ms is
  // raised to 20 and gives 320.
  const chunkSamples =
    (Math.max(MIN_CHUNK_MS, Math.min(MAX_CHUNK_MS, chunkMs)) * SAMPLE_RATE) / 1000;
  const minSamples = (MIN_CHUNK_MS * SAMPLE_RATE) / 1000;
  const kept: Uint8Array[] = [];
  let resampler: Resampler | null = null;
  // No microphone has rate 0, so the first `push` creates the resampler.
  let rate = 0;
  let waiting: number[] = [];
  let ended = false;

  function deliver(samples: number[]): void {
    const pcm = toPcm(samples);
    if (wavPath) kept.push(pcm);
    onChunk({ pcm, level: pcmLevel(pcm) });
  }

  function take(samples: Float32Array): void {
    for (const sample of samples) waiting.push(sample);
    while (waiting.length >= chunkSamples) deliver(waiting.splice(0, chunkSamples));
  }

  return {
    push(samples: Float32Array, sampleRate: number): void {
      if (ended) return;
      if (sampleRate !== rate) {
        // Another microphone in the middle of a recording may bring another rate.
        if (resampler) take(resampler.finish());
        resampler = createResampler(sampleRate, SAMPLE_RATE);
        rate = sampleRate;
      }
      if (resampler) take(resampler.push(samples));
    },
    async finish(): Promise<void> {
      if (ended) return;
      ended = true;
      if (resampler) take(resampler.finish());
      if (waiting.length > 0) {
        // A rest of 50 samples is filled up with silence to 320.
        while (waiting.length < minSamples) waiting.push(0);
        deliver(waiting);
        waiting = [];
      }
      if (wavPath) await files.write(wavPath, toWav(kept));
    },
    cancel(): void {
      ended = true;
      waiting = [];
      kept.length = 0;
    },
  };
}
