/** The sound between two samples, so that a tone stays one at another rate. */
export function sampleAt(samples: ArrayLike<number>, place: number): number | undefined {
  const index = Math.floor(place);
  const sample = samples[index];
  if (sample === undefined) return undefined;
  return sample + (place - index) * ((samples[index + 1] ?? sample) - sample);
}
