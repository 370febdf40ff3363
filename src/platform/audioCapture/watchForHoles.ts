/** Anything shorter hides no word. */
export const LONGEST_HOLE_MS = 80;
const CHECK_MS = 100;
/** In this many checks even a busy app comes round to what it has been given. */
const CHECKS = 8;
/** What a phone may drop of the samples that were on their way when it is told to stop. */
const LAST_SAMPLES_MS = 100;

/**
 * Compares the sound that a microphone gives with the time that passes. A phone that goes over to another microphone,
 * as when a headset is plugged in, tells nothing of the hole; and Android goes on as if the new one had the rate of
 * the old, so that people are heard too fast or too slow.
 */
export function watchForHoles(onHole: () => void) {
  /** How far the sound has been behind at least, from check to check. */
  const delays: number[] = [];
  let least = Infinity;
  let beganAt: number | undefined;
  let heardMs = 0;
  let timer: ReturnType<typeof setInterval> | undefined;

  const getDelay = () => performance.now() - (beganAt ?? performance.now()) - heardMs;

  function check(): void {
    delays.push(Math.min(least, getDelay()));
    least = Infinity;
    if (delays.length <= CHECKS) return;
    const before = Math.min(...delays.slice(0, -CHECKS));
    if (Math.min(...delays.slice(-CHECKS)) - before > LONGEST_HOLE_MS) {
      clearInterval(timer);
      onHole();
    }
    if (delays.length === 2 * CHECKS) delays.shift();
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
      delays.push(usualDelay);
      least = Infinity;
      timer = setInterval(check, CHECK_MS);
    },
    /** Gives the way to find a hole just before the end, once the last samples have come. */
    end(): () => void {
      clearInterval(timer);
      const usual = Math.min(...delays, least);
      const isLate = Math.min(delays.at(-1) ?? usual, least) - usual > LONGEST_HOLE_MS;
      const dueMs = heardMs + getDelay() - usual;
      return () => {
        if (dueMs - heardMs > LONGEST_HOLE_MS + (isLate ? 0 : LAST_SAMPLES_MS)) onHole();
      };
    },
  };
}
