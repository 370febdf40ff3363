/** Length of the filter: more would be slow on phones, without an audible difference. */
const ZERO_CROSSINGS = 8;
/** Share of the band that passes; the filter falls off over the rest. */
const PASS_BAND = 0.92;

export type Resampler = {
  push(samples: Float32Array): Float32Array;
  /** Returns the last samples, which the filter had held back. */
  finish(): Float32Array;
};

/** Changes a stream's sample rate, with a filter that keeps high tones from turning into false ones (aliasing). */
export function createResampler(from: number, to: number): Resampler {
  if (from === to) return { push: (samples) => samples, finish: () => new Float32Array(0) };

  const divisor = greatestDivisor(from, to);
  const phases = to / divisor;
  const step = from / divisor;
  const band = Math.min(1, to / from) * PASS_BAND;
  const half = Math.ceil(ZERO_CROSSINGS / band);
  const kernels: Float32Array[] = [];
  // Starts with silence for the first half of the filter, so that the output isn't delayed.
  let held = new Float32Array(half - 1);
  let phase = 0;

  function push(samples: Float32Array): Float32Array {
    const input = new Float32Array(held.length + samples.length);
    input.set(held);
    input.set(samples, held.length);
    const output: number[] = [];
    let start = 0;
    while (start + 2 * half <= input.length) {
      const kernel = (kernels[phase] ??= makeKernel(half, phase / phases, band));
      let sum = 0;
      for (let tap = 0; tap < kernel.length; tap += 1) sum += input[start + tap]! * kernel[tap]!;
      output.push(sum);
      phase += step;
      start += Math.floor(phase / phases);
      phase %= phases;
    }
    held = input.slice(start);
    return Float32Array.from(output);
  }

  return { push, finish: () => push(new Float32Array(half)) };
}

function makeKernel(half: number, shift: number, band: number): Float32Array {
  const kernel = Float32Array.from({ length: 2 * half }, (_, tap) => {
    const distance = tap - half + 1 - shift;
    const angle = Math.PI * distance * band;
    const sinc = angle === 0 ? 1 : Math.sin(angle) / angle;
    const place = Math.PI * (distance / half);
    return sinc * (0.42 + 0.5 * Math.cos(place) + 0.08 * Math.cos(2 * place));
  });
  const sum = kernel.reduce((total, value) => total + value, 0);
  return kernel.map((value) => value / sum);
}

function greatestDivisor(a: number, b: number): number {
  return b === 0 ? a : greatestDivisor(b, a % b);
}
