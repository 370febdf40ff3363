import { network } from "#/platform/network";

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

/**
 * Tries again what the app can't do without, until it works: after growing pauses, and at once when the network
 * returns. Gives the way to stop.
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
    // A backend that was down is not asked by all devices in the same moment.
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
