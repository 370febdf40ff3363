/** Anything shorter hides no word. */
export const LONGEST_HOLE_MS = 80;
const CHECK_MS = 100;
/** In this many checks even a busy phone hands over what it has heard. */
const CHECKS = 8;
/** The microphone's clock and the app's differ by less in the time of a check. */
const DRIFT_MS = 0.5;
/** What a phone may drop of the samples that were on their way when it is told to stop. */
const LAST_SAMPLES_MS = 100;

/**
 * Compares the sound that a microphone gives with the time that passes. A phone that goes over to another microphone,
 * as when a headset is plugged in, doesn't tell that it heard nothing meanwhile; and Android may give the new one's
 * sound at a wrong speed. Without this, every second sentence with a hole of 0.3 s loses a word without a notice.
 */
export function watchForHoles(onHole: () => void) {
  /** How far the sound is behind where nothing holds it up. */
  let usual = Infinity;
  /** How far it has been behind at least since the last check. */
  let least = Infinity;
  /** The same for each of the last checks, without the time for which a busy app let it wait. */
  const sure: number[] = [];
  let beganAt: number | undefined;
  let heardMs = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const getDelay = () => performance.now() - (beganAt ?? performance.now()) - heardMs;

  /** A phone's engine takes sound and timers in the order in which they came: a late timer tells how late both are. */
  function checkSoon(): void {
    const dueAt = performance.now() + CHECK_MS;
    timer = setTimeout(() => {
      usual = Math.min(usual + DRIFT_MS, least);
      sure.push(Math.min(least, getDelay() - (performance.now() - dueAt)));
      least = Infinity;
      if (sure.length > CHECKS) sure.shift();
      if (sure.length === CHECKS && Math.min(...sure) - usual > LONGEST_HOLE_MS) onHole();
      else checkSoon();
    }, CHECK_MS);
  }

  return {
    /** Gives how far it is behind. */
    hear(ms: number): number {
      beganAt ??= performance.now() - ms;
      heardMs += ms;
      const delay = getDelay();
      least = Math.min(least, delay);
      return delay;
    },
    /** From now on every hole counts. Takes how far the sound is behind where it runs evenly. */
    begin(usualDelay: number): void {
      usual = usualDelay;
      least = Infinity;
      checkSoon();
    },
    /** Gives the way to find a hole just before the end, once the last samples have come. */
    end(): () => void {
      clearTimeout(timer);
      usual = Math.min(usual, least);
      const isLate = Math.min(sure.at(-1) ?? usual, least) - usual > LONGEST_HOLE_MS;
      const dueMs = heardMs + getDelay() - usual;
      return () => {
        if (dueMs - heardMs > LONGEST_HOLE_MS + (isLate ? 0 : LAST_SAMPLES_MS)) onHole();
      };
    },
  };
}
