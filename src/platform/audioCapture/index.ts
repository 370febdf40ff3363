import { audioMode } from "#/platform/audioMode";
import { AudioManager, AudioRecorder } from "#/platform/audioPlayback/phoneAudio";
import { AudioCaptureError } from "./AudioCaptureError";
import { SAMPLE_RATE } from "#/platform/pcm/samples";
import { createPromiseQueue } from "#/platform/scheduling/promiseQueue";
import { wait } from "#/platform/scheduling/wait";
import { createRecording } from "./recording";
import type { AudioCapture, Capture, CaptureOptions, MicrophonePermission } from "./types";

export { AudioCaptureError } from "./AudioCaptureError";

const BUFFER_SAMPLES = SAMPLE_RATE / 50;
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
  if (!(await isAllowed())) throw new AudioCaptureError("denied");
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

  async function release(): Promise<void> {
    interruptions?.remove();
    const stopped = await recorder.stop().finally(stopListening);
    // The last syllable comes by another thread than the news that the recorder has stopped.
    await wait(LAST_SAMPLES_MS);
    recorder.clearOnAudioReady();
    recorder.clearOnError();
    if (stopped.status === "error") throw new AudioCaptureError("failed", stopped.message);
  }

  try {
    await audioMode.whenReady();
    recorder.onError(interrupted);
    const wanted = { sampleRate: SAMPLE_RATE, bufferLength: BUFFER_SAMPLES, channelCount: 1 };
    const ready = recorder.onAudioReady(wanted, ({ buffer, numFrames }) => {
      recording.push(buffer.getChannelData(0).slice(0, numFrames), buffer.sampleRate);
    });
    if (ready.status === "error") throw new Error(ready.message);
    const started = await recorder.start();
    if (started.status === "error") throw new Error(started.message);
  } catch (error) {
    recording.cancel();
    await release().catch(() => undefined);
    throw new AudioCaptureError("failed", error);
  }

  return {
    stop: () => {
      // What was heard is kept, also when the recorder could not be closed in order.
      ending ??= release()
        .catch(() => undefined)
        .then(() => recording.finish());
      return ending;
    },
    cancel: () => {
      if (!ending) recording.cancel();
      ending ??= release().catch(() => undefined);
      return ending;
    },
  };
}

/** A phone records once at a time. What began too late for whoever wanted it may still hold the microphone. */
const starts = createPromiseQueue();
let latest: Capture | undefined;

const start = (options: CaptureOptions): Promise<Capture> =>
  starts.add(async () => {
    await latest?.cancel();
    latest = await record(options);
    return latest;
  });

export const audioCapture = {
  permission: async () => named[await AudioManager.checkRecordingPermissions()],
  requestPermission: async () => named[await AudioManager.requestRecordingPermissions()],
  preload: () => undefined,
  start,
} satisfies AudioCapture;
