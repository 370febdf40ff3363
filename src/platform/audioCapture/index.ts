import { audioMode } from "#/platform/audioMode";
import { AudioManager, AudioRecorder } from "#/platform/audioPlayback/phoneAudio";
import { openPhoneOutput, type PhoneOutput } from "#/platform/audioPlayback/phoneOutput";
import { AudioCaptureError } from "./AudioCaptureError";
import { SAMPLE_RATE } from "#/platform/pcm/samples";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import { target } from "#/platform/target";
import { createRecording } from "./recording";
import type { AudioCapture, Capture, CaptureOptions, MicrophonePermission } from "./types";
import { watchForHoles } from "./watchForHoles";

export { AudioCaptureError } from "./AudioCaptureError";

/** As Android's microphones have it: what changes their rate there lets every "s" fold into the vowels. */
const RATE = target === "android" ? 48_000 : SAMPLE_RATE;
/** An iPhone starts its microphone anew once a wireless headset has made its own one ready. */
const SETTLING_MS = target === "ios" ? 3000 : 1000;
const LAST_SAMPLES_MS = 20;

const named = {
  Granted: "granted",
  Denied: "denied",
  Undetermined: "undetermined",
} satisfies Record<string, MicrophonePermission>;

/** Android covers the app for each question, also when the answer is known, and a covered app hears nobody. */
async function isAllowed(): Promise<boolean> {
  return (
    (await AudioManager.checkRecordingPermissions()) === "Granted" ||
    (await AudioManager.requestRecordingPermissions()) === "Granted"
  );
}

async function record(options: CaptureOptions): Promise<Capture> {
  const stopListening = audioMode.listen();
  const recorder = new AudioRecorder();
  const recording = createRecording(options);
  let ending: Promise<void> | null = null;

  const interrupted = () => {
    if (!ending) options.onInterrupted?.();
  };
  const interruptions = AudioManager.addSystemEventListener("interruption", ({ type }) => {
    if (type === "began") interrupted();
  });

  const holes = watchForHoles(SETTLING_MS, () => options.onInterrupted?.());
  let output: PhoneOutput | undefined;

  async function release(): Promise<void> {
    interruptions?.remove();
    const stopped = await recorder.stop().finally(() => {
      output?.release();
      stopListening();
    });
    // The last syllable comes by another thread than the news that the recorder has stopped.
    await wait(LAST_SAMPLES_MS);
    recorder.clearOnAudioReady();
    recorder.clearOnError();
    if (stopped.status === "error") throw new AudioCaptureError("failed", stopped.message);
  }

  try {
    await audioMode.whenReady();
    // An iPhone would break off the microphone to wake it later, for the cue that says "speak now".
    output = await openPhoneOutput(() => undefined).catch(() => undefined);
    recorder.onError(interrupted);
    const wanted = { sampleRate: RATE, bufferLength: RATE / 50, channelCount: 1 };
    const ready = recorder.onAudioReady(wanted, ({ buffer, numFrames }) => {
      holes.hear((1000 * numFrames) / buffer.sampleRate);
      recording.push(buffer.getChannelData(0).slice(0, numFrames), buffer.sampleRate);
    });
    if (ready.status === "error") throw new Error(ready.message);
    const started = await recorder.start();
    if (started.status === "error") throw new Error(started.message);
  } catch (error) {
    recording.cancel();
    holes.end();
    await release().catch(() => undefined);
    throw new AudioCaptureError("failed", error);
  }

  async function end(): Promise<void> {
    const findHole = holes.end();
    // What was heard is kept, also when the recorder could not be closed in order.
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

/** A phone records once at a time. What began too late for whoever wanted it may still hold the microphone. */
const starts = createPromiseQueue();
let latest: Capture | undefined;

async function start(options: CaptureOptions): Promise<Capture> {
  // Before its turn: an answer that Android loses would keep the microphone from everybody.
  if (!(await isAllowed())) throw new AudioCaptureError("denied");
  return starts.add(async () => {
    // Whoever ended it has been told already that its file could not be written.
    await latest?.cancel().catch(() => undefined);
    latest = await record(options);
    return latest;
  });
}

export const audioCapture = {
  permission: async () => named[await AudioManager.checkRecordingPermissions()],
  requestPermission: async () => named[await AudioManager.requestRecordingPermissions()],
  preload: () => undefined,
  start,
} satisfies AudioCapture;
