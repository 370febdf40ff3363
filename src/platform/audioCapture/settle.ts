import { pcmLevel, LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD, toPcm } from "#/platform/pcm/samples";
import { LONGEST_HOLE_MS } from "./watchForHoles";

interface Piece {
  samples: Float32Array;
  rate: number;
  ms: number;
  /** How far the sound was behind when it came. */
  delay: number;
}

/** Pieces that come closer together belong to one portion, whose last one tells how late it is. */
const PORTION_MS = 5;
/** Some rooms are never quiet, and some headsets are ready at once. */
const PATIENCE_MS = 2500;

const isLoud = ({ samples }: Piece): boolean =>
  pcmLevel(toPcm(samples)) > LIVE_TRANSLATE_SOUND_ACTIVITY_THRESHOLD;

/**
 * Holds back the first sound of a microphone until it runs evenly, and then gives the part that counts. An iPhone
 * starts the microphone of a wireless headset twice: without this, nearly every first sentence has a hole and must be
 * said again. What came before the second start is dropped, or a sentence would begin in its middle.
 * `evenMs`: so much sound without a hole is enough. `isToBeginAnew`: the second start is sure to come.
 */
export function createSettling(evenMs: number, isToBeginAnew: boolean) {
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
    const hasBegunAnew = least - before > LONGEST_HOLE_MS;
    const isPatient = now - firstAt! < PATIENCE_MS;
    if (isPatient && (hasBegunAnew ? latest.some(isLoud) : isToBeginAnew)) return undefined;
    return hasBegunAnew ? latest : pieces;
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
