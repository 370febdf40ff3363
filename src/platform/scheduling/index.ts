// The same on phones and in the browser: React Native's own manager no longer waits for anything.
import type { Scheduling } from "./types";

const LONGEST_INTERACTION_MS = 3000;
const LONGEST_IDLE_WAIT_MS = 500;
const LONGEST_FRAME_MS = 250;

const underWay = new Set<symbol>();
const waiting = new Set<() => void>();

function whenIdle(task: () => void): () => void {
  if (typeof requestIdleCallback === "function") {
    const handle = requestIdleCallback(task, { timeout: LONGEST_IDLE_WAIT_MS });
    return () => cancelIdleCallback(handle);
  }
  const timer = setTimeout(task, 1);
  return () => clearTimeout(timer);
}

export const beginInteraction = (() => {
  const interaction = Symbol("interaction");
  underWay.add(interaction);
  const end = () => {
    clearTimeout(limit);
    if (!underWay.delete(interaction) || underWay.size > 0) return;
    for (const go of waiting) go();
  };
  const limit = setTimeout(end, LONGEST_INTERACTION_MS);
  return end;
}) satisfies Scheduling["beginInteraction"];

export const afterInteractions = ((task) => {
  let stopIdle = () => {};
  const attempt = () => {
    waiting.delete(attempt);
    stopIdle = whenIdle(() => {
      if (underWay.size > 0) waiting.add(attempt);
      else task();
    });
  };
  if (underWay.size > 0) waiting.add(attempt);
  else attempt();
  return () => {
    waiting.delete(attempt);
    stopIdle();
  };
}) satisfies Scheduling["afterInteractions"];

export const nextFrame = ((task) => {
  const cancel = () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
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
    const timer = setTimeout(task, 0);
    cancel = () => clearTimeout(timer);
  });
  return () => cancel();
}) satisfies Scheduling["afterNextPaint"];
