const CHECK_MS = 100;
/** In this many checks even a busy app comes round to what it has been given. */
const CHECKS = 8;
const LONGEST_HOLE_MS = 80;
/** What a phone may drop of the samples that were on their way when it is told to stop. */
const LAST_SAMPLES_MS = 100;

/**
 * Compares the sound that a microphone gives with the time that passes. A phone that goes over to another microphone,
 * as when a headset is plugged in, tells nothing of the hole; and Android goes on as if the new one had the rate of
 * the old, so that people are heard too fast or too slow. `settlingMs`: for so long it may begin anew by itself.
 */
export function watchForHoles(settlingMs: number, onHole: () => void) {
  /** How far the sound has been behind, check by check. */
  const delays: number[] = [];
  let beganAt: number | undefined;
  let heardMs = 0;
  let usual = Infinity;

  const getDelay = () => performance.now() - (beganAt ?? performance.now()) - heardMs;

  const timer = setInterval(() => {
    if (beganAt === undefined || performance.now() - beganAt < settlingMs) return;
    delays.push(getDelay());
    if (delays.length < 2 * CHECKS) return;
    usual = Math.min(...delays.slice(0, CHECKS));
    if (Math.min(...delays.slice(CHECKS)) - usual > LONGEST_HOLE_MS) {
      clearInterval(timer);
      onHole();
    }
    delays.shift();
  }, CHECK_MS);

  return {
    hear(ms: number): void {
      beganAt ??= performance.now() - ms;
      heardMs += ms;
    },
    /** Gives the way to find a hole just before the end, once the last samples have come. */
    end(): () => void {
      clearInterval(timer);
      const dueMs = heardMs + getDelay() - usual;
      return () => {
        if (dueMs - heardMs > LONGEST_HOLE_MS + LAST_SAMPLES_MS) onHole();
      };
    },
  };
}
