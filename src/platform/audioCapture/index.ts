import { PermissionsAndroid } from "react-native";
import { audioMode } from "#/platform/audioMode";
import { AudioManager, AudioRecorder } from "#/platform/audioPlayback/phoneAudio";
import { openPhoneOutput, type PhoneOutput } from "#/platform/audioPlayback/phoneOutput";
import { AudioCaptureError } from "./AudioCaptureError";
import { SAMPLE_RATE } from "#/platform/pcm/samples";
import { Deferred } from "#/platform/scheduling/Deferred";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { target } from "#/platform/target";
import { createRecording } from "./recording";
import { createSettling } from "./settle";
import type { AudioCapture, Capture, CaptureOptions, MicrophonePermission } from "./types";
import { LONGEST_HOLE_MS, watchForHoles } from "./watchForHoles";

export { AudioCaptureError } from "./AudioCaptureError";

/** Android's own rate: its resampling to 16 kHz makes every "s" unclear. */
const RATE = target === "android" ? 48_000 : SAMPLE_RATE;
/** So much sound without a hole is enough. An iPhone may restart its microphone in the first moments. */
const EVEN_MS = target === "ios" ? 250 : 100;
const EVEN_LIMIT_MS = 6000;
const LAST_SAMPLES_MS = 20;
/** A real microphone's noise is louder, also in a silent room. */
const PURE_SILENCE = 1e-6;

const named = {
  Granted: "granted",
  Denied: "denied",
  Undetermined: "undetermined",
} satisfies Record<string, MicrophonePermission>;

/** After one refusal Android may still be asked again. An iPhone asks only once. */
const androidAnswers = {
  granted: "granted",
  denied: "undetermined",
  never_ask_again: "denied",
} satisfies Record<string, MicrophonePermission>;

async function requestPermission(): Promise<MicrophonePermission> {
  if (target === "ios") return named[await AudioManager.requestRecordingPermissions()];
  return androidAnswers[await PermissionsAndroid.request("android.permission.RECORD_AUDIO")];
}

/** An iPhone restarts the microphone once that of a wireless headset is ready. */
async function willRestart(): Promise<boolean> {
  if (target !== "ios") return false;
  const { currentInputs } = await AudioManager.getDevicesInfo();
  return currentInputs.some(({ category }) => category.startsWith("Bluetooth"));
}

async function record(options: CaptureOptions): Promise<Capture> {
  const stopListening = audioMode.listen();
  const recorder = new AudioRecorder();
  const recording = createRecording(options);
  let ending: Promise<void> | null = null;

  const even = new Deferred();
  let isEven = false;
  const giveUp = () => even.reject(new AudioCaptureError("failed", "Cancelled"));
  options.signal?.addEventListener("abort", giveUp);
  if (options.signal?.aborted) giveUp();

  const interrupted = (isTaken: boolean) => {
    if (!isEven) even.reject(new AudioCaptureError(isTaken ? "taken" : "failed"));
    else if (!ending) options.onInterrupted?.(isTaken);
  };
  /**
   * A call, an alarm or another app has the audio. Android's microphone goes on beside an alarm, and gives pure silence
   * during a call. An iPhone's stops in any case.
   */
  let isAudioTaken = false;
  let silentMs = 0;
  const interruptions = AudioManager.addSystemEventListener("interruption", ({ type }) => {
    isAudioTaken = type === "began";
    if (isAudioTaken && target === "ios") interrupted(true);
  });

  const holes = watchForHoles(() => options.onInterrupted?.(false));
  let output: PhoneOutput | undefined;

  async function release(): Promise<void> {
    interruptions?.remove();
    const stopped = await recorder.stop().finally(() => {
      output?.release();
      stopListening();
    });
    // The last samples come from another thread, after the recorder reports that it has stopped.
    await wait(LAST_SAMPLES_MS);
    recorder.clearOnAudioReady();
    recorder.clearOnError();
    if (stopped.status === "error") throw new AudioCaptureError("failed", stopped.message);
  }

  try {
    await audioMode.whenReady().catch((error: unknown) => {
      throw new AudioCaptureError("taken", error);
    });
    const settle = createSettling(EVEN_MS, await willRestart().catch(() => false));
    // Opened first: opening it later, for the start cue, would interrupt an iPhone's microphone.
    output = await openPhoneOutput(() => undefined).catch(() => undefined);
    recorder.onError(() => interrupted(false));
    const wanted = { sampleRate: RATE, bufferLength: RATE / 50, channelCount: 1 };
    const ready = recorder.onAudioReady(wanted, ({ buffer, numFrames }) => {
      const rate = buffer.sampleRate;
      const samples = buffer.getChannelData(0).slice(0, numFrames);
      const ms = (1000 * numFrames) / rate;
      const isSilent = samples.every((sample) => Math.abs(sample) <= PURE_SILENCE);
      silentMs = isSilent ? silentMs + ms : 0;
      if (isAudioTaken && silentMs > LONGEST_HOLE_MS) interrupted(true);
      const delay = holes.hear(ms);
      if (isEven) return recording.push(samples, rate);
      const counting = settle({ samples, rate, ms, delay });
      if (!counting) return;
      isEven = true;
      holes.begin(Math.min(...counting.map((piece) => piece.delay)));
      for (const piece of counting) recording.push(piece.samples, piece.rate);
      even.resolve();
    });
    if (ready.status === "error") throw new Error(ready.message);
    const started = await recorder.start();
    if (started.status === "error") throw new AudioCaptureError("taken", started.message);
    await withinLimit(even.promise, EVEN_LIMIT_MS);
  } catch (error) {
    recording.cancel();
    holes.end();
    await release().catch(() => undefined);
    throw error instanceof AudioCaptureError ? error : new AudioCaptureError("failed", error);
  }

  async function end(): Promise<void> {
    const findHole = holes.end();
    // Keeps the recording even if the recorder fails to close.
    await release().catch(() => undefined);
    findHole();
    await recording.finish();
  }

  return {
    stop: () => (ending ??= end()),
    cancel: () => {
      if (!ending) recording.cancel();
      holes.end();
      ending ??= release().catch(() => undefined);
      return ending;
    },
  };
}

/** A phone records once at a time, and a start that was cancelled late may still hold the microphone. */
const starts = createPromiseQueue();
let latest: Capture | undefined;

async function start(options: CaptureOptions): Promise<Capture> {
  if ((await AudioManager.checkRecordingPermissions()) !== "Granted")
    throw new AudioCaptureError("denied");
  return starts.add(async () => {
    // If its file couldn't be written, its own `stop` has reported that.
    await latest?.cancel().catch(() => undefined);
    latest = await record(options);
    return latest;
  });
}

export const audioCapture = {
  permission: async () => named[await AudioManager.checkRecordingPermissions()],
  requestPermission,
  preload: () => undefined,
  start,
} satisfies AudioCapture;
