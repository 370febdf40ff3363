import type { Resampler } from "./resampler";

const PIECE_MS = 16;
/** How far a piece may be shifted to continue the waves of the one before. */
const REACH_MS = 8;

/**
 * Changes the speed without changing the pitch: puts short overlapping pieces closer together or further apart, each
 * where it best matches the sound before it.
 */
export function createTimeStretcher(sampleRate: number, speed: number): Resampler {
  if (speed === 1) return { push: (samples) => samples, finish: () => new Float32Array(0) };

  const piece = Math.round((sampleRate * PIECE_MS) / 1000);
  const reach = Math.round((sampleRate * REACH_MS) / 1000);
  const fade = Float32Array.from(
    { length: piece },
    (_, at) => Math.sin((Math.PI * at) / piece / 2) ** 2,
  );
  /** The input that is still needed. It begins with `reach` samples of silence. */
  let held = new Float32Array(reach);
  /** Where the next piece would begin in `held` if it weren't shifted. */
  let next = reach;
  /** Where the previous piece would continue in `held`. */
  let going = reach;

  function push(samples: Float32Array): Float32Array {
    const voice = new Float32Array(held.length + samples.length);
    voice.set(held);
    voice.set(samples, held.length);
    const pieces: Float32Array[] = [];
    while (Math.max(Math.round(next) + reach, going) + piece <= voice.length) {
      const from = findFit(voice, going, Math.round(next), piece, reach);
      pieces.push(
        fade.map((rising, at) => voice[going + at]! * (1 - rising) + voice[from + at]! * rising),
      );
      going = from + piece;
      next += piece * speed;
    }
    const done = Math.min(going, Math.floor(next) - reach);
    held = voice.slice(done);
    next -= done;
    going -= done;
    const output = new Float32Array(pieces.length * piece);
    pieces.forEach((samplesOfPiece, index) => output.set(samplesOfPiece, index * piece));
    return output;
  }

  return { push, finish: () => push(new Float32Array(reach + piece)) };
}

/** How similar the sound is at two places. */
function likeness(voice: Float32Array, going: number, from: number, length: number): number {
  let product = 0;
  let energy = 1e-9;
  // Every fourth sample is enough for speech.
  for (let at = 0; at < length; at += 4) {
    const sample = voice[from + at]!;
    product += sample * voice[going + at]!;
    energy += sample * sample;
  }
  return product / Math.sqrt(energy);
}

/** Finds the place around `near` that sounds most like the one at `going`: roughly first, then exactly. */
function findFit(voice: Float32Array, going: number, near: number, length: number, reach: number) {
  let best = near;
  let highest = -Infinity;
  const search = (first: number, last: number, step: number) => {
    for (let from = first; from <= last; from += step) {
      const found = likeness(voice, going, from, length);
      if (found > highest) [best, highest] = [from, found];
    }
  };
  search(near - reach, near + reach, 4);
  search(Math.max(near - reach, best - 3), Math.min(near + reach, best + 3), 1);
  return best;
}
