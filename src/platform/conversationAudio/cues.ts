export const CUE_RATE = 24_000;
const LOUDNESS = 0.35;
const EDGE_MS = 6;

export type Cue = "resume" | "stop-good" | "stop-bad";

/**
 * Tones as [frequency, milliseconds]. The melodies rise, fall or stay level, so that people who hear high tones badly
 * can tell them apart.
 */
const melodies: Record<Cue, [number, number][]> = {
  resume: [
    [587, 70],
    [880, 110],
  ],
  "stop-good": [
    [880, 70],
    [587, 110],
  ],
  "stop-bad": [
    [330, 80],
    [0, 30],
    [330, 110],
  ],
};

function tone(frequency: number, ms: number): number[] {
  const length = Math.round((CUE_RATE * ms) / 1000);
  const edge = (CUE_RATE * EDGE_MS) / 1000;
  return Array.from({ length }, (_, at) => {
    // Without a fade at both ends the tone would click.
    const fade = Math.min(1, at / edge, (length - at) / edge);
    return LOUDNESS * fade * Math.sin((2 * Math.PI * frequency * at) / CUE_RATE);
  });
}

export const drawCue = (cue: Cue): Float32Array<ArrayBuffer> =>
  Float32Array.from(melodies[cue].flatMap(([frequency, ms]) => tone(frequency, ms)));
