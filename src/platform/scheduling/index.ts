// Used on phones and in browsers: React Native's `InteractionManager` no longer waits for anything.
import type { Scheduling } from "./types";

const LONGEST_IDLE_WAIT_MS = 500;
const LONGEST_FRAME_MS = 250;

export const whenIdle = ((task) => {
  if (typeof requestIdleCallback === "function") {
    const handle = requestIdleCallback(task, { timeout: LONGEST_IDLE_WAIT_MS });
    return () => cancelIdleCallback(handle);
  }
  const timer = setTimeout(task, 1);
  return () => clearTimeout(timer);
}) satisfies Scheduling["whenIdle"];

export const nextFrame = ((task) => {
  const cancel = () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
  // Whichever of frame and timer comes first cancels the other, so the task runs once.
  const run = () => {
    cancel();
    task();
  };
  const frame = requestAnimationFrame(run);
  const timer = setTimeout(run, LONGEST_FRAME_MS);
  return cancel;
}) satisfies Scheduling["nextFrame"];

export const afterNextPaint = ((task) => {
  let cancel = nextFrame(() => {
    // Frame callbacks run before the browser paints, so the task waits for a timer set within the
    // frame.
    const timer = setTimeout(task, 0);
    cancel = () => clearTimeout(timer);
  });
  // Looks up `cancel` only when called, because the frame replaces it with one that clears the
  // timer.
  return () => cancel();
}) satisfies Scheduling["afterNextPaint"];
