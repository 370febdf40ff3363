/*
 * Stretches two seconds of a 210 Hz sine wave, pushed in pieces of 1000 samples, and checks that
 * only the length changes.
 */
import { expect, it } from "vitest";
import { createTimeStretcher } from "./timeStretcher";

const RATE = 24_000;
const voice = Float32Array.from(
  { length: RATE * 2 },
  (_, at) => 0.5 * Math.sin((2 * Math.PI * 210 * at) / RATE),
);

/** The frequency in hertz. */
function pitchOf(samples: number[]): number {
  const rises = samples.filter((sample, at) => sample >= 0 && samples[at - 1]! < 0).length;
  return (rises / samples.length) * RATE;
}

it.each([0.5, 0.75, 1.25, 2])(
  "changes the speed to %s, but neither pitch nor loudness",
  (speed) => {
    const stretcher = createTimeStretcher(RATE, speed);
    const spoken: number[] = [];
    for (let at = 0; at < voice.length; at += 1000)
      spoken.push(...stretcher.push(voice.slice(at, at + 1000)));
    // 50 ms of sound, 1200 samples, must give output before `finish` is called.
    const first = createTimeStretcher(RATE, speed).push(voice.slice(0, RATE / 20));
    expect(first.length).toBeGreaterThan(0);
    spoken.push(...stretcher.finish());
    expect(spoken.length / voice.length).toBeCloseTo(1 / speed, 1);
    // Leaves out both ends, where the silence added by the stretcher blends in.
    const middle = spoken.slice(2000, -2000);
    expect(Math.abs(pitchOf(middle) - 210)).toBeLessThan(3);
    const loudness = Math.sqrt(
      middle.reduce((sum, sample) => sum + sample ** 2, 0) / middle.length,
    );
    // A sine wave's root mean square is its peak divided by √2, here about 0.354.
    expect(loudness).toBeCloseTo(0.5 / Math.SQRT2, 1);
  },
);
