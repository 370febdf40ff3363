import { pcmLevel, LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD, toPcm } from "#/platform/pcm/samples";
import { LONGEST_HOLE_MS } from "./watchForHoles";

interface Piece {
  samples: Float32Array;
  rate: number;
  ms: number;
  /** How late the sound came. */
  delay: number;
}

/** Pieces that come closer together were delivered at once, and only the last one shows how late they are. */
const PORTION_MS = 5;
/** Limit of the wait, since some rooms are never quiet and some headsets don't restart. */
const PATIENCE_MS = 2500;

const isLoud = ({ samples }: Piece): boolean =>
  pcmLevel(toPcm(samples)) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;

/**
 * Holds back a microphone's first sound until it comes without holes, and then gives the part to use. An iPhone starts
 * the microphone of a wireless headset twice: without this, nearly every first sentence has a hole and must be said
 * again. The sound before the second start is dropped, since a sentence that spans both would lack its middle.
 * `evenMs`: so much sound without a hole is enough. `willRestart`: the second start is certain.
 */
export function createSettling(evenMs: number, willRestart: boolean) {
  const pieces: Piece[] = [];
  let firstAt: number | undefined;
  let lastAt = 0;

  function findCounting(now: number): Piece[] | undefined {
    let start = pieces.length;
    for (let ms = 0; ms < evenMs; ms += pieces[start]!.ms) {
      if (start === 0) return undefined;
      start -= 1;
    }
    const latest = pieces.slice(start);
    const least = Math.min(...latest.map(({ delay }) => delay));
    if (pieces.at(-1)!.delay - least > LONGEST_HOLE_MS) return undefined;
    const before = Math.min(...pieces.slice(0, start).map(({ delay }) => delay));
    const hasRestarted = least - before > LONGEST_HOLE_MS;
    const isPatient = now - firstAt! < PATIENCE_MS;
    if (isPatient && (hasRestarted ? latest.some(isLoud) : willRestart)) return undefined;
    return hasRestarted ? latest : pieces;
  }

  return (piece: Piece): Piece[] | undefined => {
    const now = performance.now();
    firstAt ??= now;
    const counting = now - lastAt >= PORTION_MS ? findCounting(now) : undefined;
    lastAt = now;
    pieces.push(piece);
    return counting && (counting === pieces ? pieces : [...counting, piece]);
  };
}
