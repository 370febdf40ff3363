import { appState } from "#/platform/appState";
import { audioMode } from "#/platform/audioMode";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { voice } from "#/platform/voice/voice";
import { AudioContext, AudioManager } from "./phoneAudio";

type Context = InstanceType<typeof AudioContext>;

/** As recordings have it, so that these sound as they were recorded. */
export const OUTPUT_RATE = 44_100;
/** What changes a voice's speed holds back so much of it until more comes, so that silence has to follow the end. */
export const STRETCHER_SECONDS = 0.12;
/** By then the device has played its last samples; what it still holds is heard before the next sound. */
const IDLE_MS = 1000;
const CHECK_MS = 2000;

export interface PhoneOutput {
  context: Context;
  release(): void;
}

/**
 * The one context for all that sounds: some phones give their loudspeaker to one alone. It is woken and put to
 * sleep on threads of its own, so that one must have ended before the other begins.
 */
const steps = createPromiseQueue();
const uses = new Set<object>();
let shared: Context | undefined;
let stopSpeaking = () => {};
let idleTimer: ReturnType<typeof setTimeout> | undefined;

async function discard(context: Context): Promise<void> {
  if (shared === context) shared = undefined;
  await context.close().catch(() => undefined);
}

/** A context that has lost its device, to another app or to a headset, never gets it back. A new one does. */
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

/** Behind other apps it is closed: a headset would wake what only sleeps, and then the phone never rests. */
const rest = () =>
  steps.add(async () => {
    if (uses.size > 0) return;
    if (appState.current() === "active") await shared?.suspend().catch(() => undefined);
    else if (shared) await discard(shared);
    stopSpeaking();
  });

function restSoon(): void {
  clearTimeout(idleTimer);
  // A phone's timers stand still while the app is behind.
  if (appState.current() === "active") idleTimer = setTimeout(() => void rest(), IDLE_MS);
  else void rest();
}
appState.onHidden(() => void rest());

// A call, an alarm or another app: Android would let the app speak on beside it.
AudioManager.addSystemEventListener("interruption", ({ type }) => {
  if (type === "began") voice.silence();
});
// An iPhone falls silent by itself, and whoever comes back would hear all of it again.
appState.subscribe((state) => {
  if (state === "background") voice.silence();
});

/** `onLost`: a call or another app has taken the loudspeaker, and nothing more is heard. */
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
