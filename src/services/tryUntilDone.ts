import { network } from "#/platform/network";

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

/**
 * Repeats an attempt until it succeeds: after growing pauses, and at once when the network returns. Returns a function
 * that stops it.
 */
export function tryUntilDone(attempt: () => Promise<boolean>): () => void {
  let pause = FIRST_PAUSE_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isRunning = false;
  let isOver = false;
  let isReachable = network.current().isInternetReachable;

  const stop = () => {
    isOver = true;
    clearTimeout(timer);
    unsubscribe();
  };
  const wait = () => {
    // Random delays, so that not all devices send requests at the same moment after an outage.
    timer = setTimeout(run, pause * (0.75 + Math.random() / 2));
    pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
  };
  const run = async () => {
    if (isRunning || isOver) return;
    isRunning = true;
    clearTimeout(timer);
    const isDone = await attempt().catch(() => false);
    isRunning = false;
    if (isDone) stop();
    else if (!isOver) wait();
  };

  const unsubscribe = network.subscribe(({ isInternetReachable }) => {
    if (isInternetReachable && !isReachable) void run();
    isReachable = isInternetReachable;
  });
  wait();
  return stop;
}
