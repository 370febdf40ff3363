import { audioMode } from "#/platform/audioMode";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { AudioContext } from "./phoneAudio";

type Context = InstanceType<typeof AudioContext>;

/** As the backend's voices have it, so that these play as they come. Recordings are decoded to it. */
export const OUTPUT_RATE = 24_000;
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

function sleepSoon(): void {
  clearTimeout(idleTimer);
  idleTimer = setTimeout(() => {
    // To wake it again would interrupt an iPhone's microphone.
    if (audioMode.isListening()) return sleepSoon();
    void steps.add(async () => {
      if (uses.size > 0) return;
      await shared?.suspend().catch(() => undefined);
      stopSpeaking();
    });
  }, IDLE_MS);
}

/** `onLost`: a call or another app has taken the loudspeaker, and nothing more is heard. */
export async function openPhoneOutput(onLost: (error: Error) => void): Promise<PhoneOutput> {
  const use = {};
  let checkTimer: ReturnType<typeof setTimeout> | undefined;
  const release = () => {
    clearTimeout(checkTimer);
    if (uses.delete(use) && uses.size === 0) sleepSoon();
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
