import { whenIdle } from "#/platform/scheduling";
import { selectHasEnteredApp } from "./settingsSection";
import { getStore } from "./storeHandle";

interface StartupCompletion {
  completedAtMs?: number;
}
type StartupCompletionListener = (completion: StartupCompletion) => void;
export type Cancel = () => void;

interface Registry {
  __lmrStartupCompletion__?: StartupCompletion;
  __lmrStartupCompletionListeners__?: StartupCompletionListener[];
}
const registry = globalThis as Registry;

const getCompletion = (): StartupCompletion => (registry.__lmrStartupCompletion__ ??= {});
const getListeners = (): StartupCompletionListener[] =>
  (registry.__lmrStartupCompletionListeners__ ??= []);

function isComplete(completion: StartupCompletion): boolean {
  return completion.completedAtMs !== undefined;
}

export function hasStartupCompleted(): boolean {
  return isComplete(getCompletion());
}

export function markStartupLoaderHidden(completedAtMs: number = Date.now()): StartupCompletion {
  if (hasStartupCompleted()) return getCompletion();
  const completion: StartupCompletion = { completedAtMs };
  registry.__lmrStartupCompletion__ = completion;
  const listeners = getListeners().slice();
  for (const listener of listeners) listener(completion);
  return completion;
}

export function subscribeToStartupCompletion(listener: StartupCompletionListener): Cancel {
  const listeners = getListeners();
  listeners.push(listener);
  let isSubscribed = true;
  if (hasStartupCompleted()) listener(getCompletion());
  return () => {
    if (!isSubscribed) return;
    isSubscribed = false;
    const index = listeners.indexOf(listener);
    if (index >= 0) listeners.splice(index, 1);
  };
}

/** Runs the callback once start-up is complete: now, if it is already. */
export function runAfterStartupCompletion(callback: StartupCompletionListener): Cancel {
  if (hasStartupCompleted()) {
    callback(getCompletion());
    return () => {};
  }
  const cancel = subscribeToStartupCompletion((completion) => {
    cancel();
    callback(completion);
  });
  return cancel;
}

/** The same, but not before the animations and gestures under way have ended. */
export function runAfterStartupCompletionInteractions(callback: StartupCompletionListener): Cancel {
  let cancelRun: Cancel | undefined;
  const cancelWait = runAfterStartupCompletion((completion) => {
    cancelRun = whenIdle(() => callback(completion));
  });
  return () => {
    cancelWait();
    cancelRun?.();
  };
}

/**
 * Runs the callback after the start-up for a returning user, whose first screen it would delay, and at once for a new
 * one.
 */
export function runBesideStartup(callback: () => void): Cancel {
  if (selectHasEnteredApp(getStore().getState()))
    return runAfterStartupCompletionInteractions(callback);
  callback();
  return () => {};
}

export function resetStartupCompletion(): void {
  registry.__lmrStartupCompletion__ = {};
  registry.__lmrStartupCompletionListeners__ = [];
}
