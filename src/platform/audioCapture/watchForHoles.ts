/** A shorter hole hides no word. */
export const LONGEST_HOLE_MS = 80;
const CHECK_MS = 100;
/** A hole counts once so many checks in a row find it. By then even a busy phone has delivered late sound. */
const CHECKS = 8;
/** Between two checks, the microphone's clock and the app's drift apart by less. */
const DRIFT_MS = 0.5;
/** How much of the last sound a phone may drop when the recorder stops. */
const LAST_SAMPLES_MS = 100;

/**
 * Compares the length of the sound with the time that passes. A phone that switches to another microphone, as when a
 * headset is plugged in, doesn't report the gap, and Android may give the new microphone's sound at a wrong speed.
 * Without this check, every second sentence with a hole of 0.3 s loses a word without a notice.
 */
export function watchForHoles(onHole: () => void) {
  /** The sound's normal delay. */
  let usual = Infinity;
  /** The shortest delay since the last check. */
  let least = Infinity;
  /** The shortest delay before each of the last checks, without the time that a busy app took. */
  const sure: number[] = [];
  let beganAt: number | undefined;
  let heardMs = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const getDelay = () => performance.now() - (beganAt ?? performance.now()) - heardMs;

  /** Sound and timers wait in the same queue, so a late timer shows how long a busy app has kept both waiting. */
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
    /** Takes a piece of sound, and gives its delay. */
    hear(ms: number): number {
      beganAt ??= performance.now() - ms;
      heardMs += ms;
      const delay = getDelay();
      least = Math.min(least, delay);
      return delay;
    },
    /** Reports every hole from now on. Takes the delay of sound without holes. */
    begin(usualDelay: number): void {
      usual = usualDelay;
      least = Infinity;
      checkSoon();
    },
    /** Stops the checks. Returns a function that looks for a hole at the end, to be called after the last samples. */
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
