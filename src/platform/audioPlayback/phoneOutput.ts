import { appState } from "#/platform/appState";
import { audioMode } from "#/platform/audioMode";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { voice } from "#/platform/voice/voice";
import { AudioContext, AudioManager } from "./phoneAudio";

type Context = InstanceType<typeof AudioContext>;

/** The recordings' own sample rate, so that they sound as they were recorded. */
export const OUTPUT_RATE = 44_100;
/** The time stretcher holds back this much sound until more arrives, so silence must follow the end. */
export const STRETCHER_SECONDS = 0.12;
/** Time for the device to play out its buffer. What is left in it when it stops is heard before the next sound. */
const IDLE_MS = 1000;
const CHECK_MS = 2000;

export interface PhoneOutput {
  context: Context;
  release(): void;
}

/** Resuming and suspending run on native threads, so each has to finish before the next one begins. */
const steps = createPromiseQueue();
const uses = new Set<object>();
/** Used for all sounds: some phones give their loudspeaker to one context only. */
let shared: Context | undefined;
let stopSpeaking = () => {};
let idleTimer: ReturnType<typeof setTimeout> | undefined;

async function discard(context: Context): Promise<void> {
  if (shared === context) shared = undefined;
  await context.close().catch(() => undefined);
}

/** A context that lost the loudspeaker to another app or a headset never gets it back, so a new one replaces it. */
async function wake(mayTryAgain = true): Promise<Context> {
  const context = (shared ??= new AudioContext({ sampleRate: OUTPUT_RATE }));
  try {
    await context.resume();
    return context;
  } catch (error) {
    await discard(context);
    if (mayTryAgain) return wake(false);
    throw error;
  }
}

/** Closes the context in the background. A headset would resume a suspended one, which would then keep running. */
const rest = () =>
  steps.add(async () => {
    if (uses.size > 0) return;
    if (appState.current() === "active") await shared?.suspend().catch(() => undefined);
    else if (shared) await discard(shared);
    stopSpeaking();
  });

function restSoon(): void {
  clearTimeout(idleTimer);
  // Timers don't run while the app is in the background.
  if (appState.current() === "active") idleTimer = setTimeout(() => void rest(), IDLE_MS);
  else void rest();
}
appState.onHidden(() => void rest());

// During a call, an alarm or another app's sound Android would let the app keep playing.
AudioManager.addSystemEventListener("interruption", ({ type }) => {
  if (type === "began") voice.silence();
});
// An iPhone only pauses the sound in the background, and would play it when the user returns.
appState.subscribe((state) => {
  if (state === "background") voice.silence();
});

/** `onLost` is called when a call or another app has taken the loudspeaker. */
export async function openPhoneOutput(onLost: (error: Error) => void): Promise<PhoneOutput> {
  const use = {};
  let checkTimer: ReturnType<typeof setTimeout> | undefined;
  const release = () => {
    clearTimeout(checkTimer);
    if (uses.delete(use) && uses.size === 0) restSoon();
  };
  const check = (context: Context, before: number) => {
    checkTimer = setTimeout(() => {
      const now = context.currentTime;
      if (now > before) return check(context, now);
      void steps.add(() => discard(context));
      onLost(new Error("The sound stands still"));
    }, CHECK_MS);
  };

  uses.add(use);
  try {
    const context = await steps.add(async () => {
      stopSpeaking();
      stopSpeaking = audioMode.speak();
      await audioMode.whenReady();
      return wake();
    });
    check(context, context.currentTime);
    return { context, release };
  } catch (error) {
    release();
    throw error;
  }
}
