/*
 * Records from the browser's microphone: an audio worklet posts blocks of samples, which go into a
 * recording that makes the chunks. `startCapture` resolves only once the worklet is loaded, the
 * context runs and no track is muted. From then on `stop` and `cancel` share one `ending` promise,
 * so the microphone is released once. Whatever fails before that releases everything and is thrown
 * as an `AudioCaptureError`.
 */
import { audioMode } from "#/platform/audioMode";
import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import { resumeContext } from "#/platform/loudspeaker/resumeContext";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { AudioCaptureError } from "./AudioCaptureError";
import { createRecording } from "./recording";
import { refusalOf } from "./refusalOf";
import type { Capture, CaptureOptions } from "./types";

/**
 * Applies to each step by itself: loading the worklet, resuming the context and waiting for each
 * muted track. The permission question has no limit, since the user may take long to answer.
 */
const START_TIMEOUT_MS = 3000;
const LAST_SAMPLES_TIMEOUT_MS = 300;

async function openMicrophone(): Promise<MediaStream> {
  // Browsers leave `mediaDevices` undefined on pages without a secure connection.
  if (!navigator.mediaDevices) throw new AudioCaptureError("noMicrophone");
  try {
    return await navigator.mediaDevices.getUserMedia({
      audio: {
        channelCount: 1,
        echoCancellation: true,
        noiseSuppression: true,
        autoGainControl: true,
      },
    });
  } catch (error) {
    throw new AudioCaptureError(refusalOf(error), error);
  }
}

/** A call or the voice assistant mutes the microphone's track, and unmutes it afterwards. */
async function whenHeard(track: MediaStreamTrack): Promise<void> {
  if (!track.muted) return;
  const back = new Promise((resolve) => track.addEventListener("unmute", resolve, { once: true }));
  await withinLimit(back, START_TIMEOUT_MS).catch((error: unknown) => {
    throw new AudioCaptureError("taken", error);
  });
}

/** The worklet needs a file of its own, since the page's policy forbids generated code. The build sets its address. */
function addWorklet(context: AudioContext): Promise<void> {
  const { microphoneCode = "/microphone.js" } = window as { microphoneCode?: string };
  return withinLimit(context.audioWorklet.addModule(microphoneCode), START_TIMEOUT_MS);
}

export async function startCapture(options: CaptureOptions): Promise<Capture> {
  const context = new AudioContext({ latencyHint: "interactive" });
  // Takes about as long as opening the microphone, so both run at the same time.
  const worklet = addWorklet(context).then(
    () => null,
    (error: unknown) => ({ error }),
  );
  // The returned function has to be called on every way out: just below if the microphone is
  // refused, otherwise in `release`.
  const stopListening = audioMode.listen();
  const stream = await openMicrophone().catch(async (error: unknown) => {
    stopListening();
    await context.close();
    throw error;
  });
  const recording = createRecording(options);
  // Set by the first `stop` or `cancel`. Later calls get the same promise, and interruptions are
  // no longer reported.
  let ending: Promise<void> | null = null;

  async function release(): Promise<void> {
    for (const track of stream.getTracks()) track.stop();
    stopListening();
    // Closing a closed context would reject.
    if (context.state !== "closed") await context.close();
  }

  try {
    // The user has left while the browser asked for permission.
    if (options.signal?.aborted) throw new Error("Cancelled while the microphone was being opened");
    // The error arrives as a value, because a rejection during the permission question would have
    // no handler yet.
    const failure = await worklet;
    if (failure) throw failure.error;
    const microphone = new AudioWorkletNode(context, "microphone", { numberOfOutputs: 0 });
    let onLast = () => {};
    const last = new Promise<void>((resolve) => {
      onLast = resolve;
    });
    // A message without samples marks the end and resolves `last`, for which `stop` waits.
    microphone.port.onmessage = ({ data }: MessageEvent<Float32Array | null>) => {
      if (data) recording.push(data, context.sampleRate);
      else onLast();
    };
    context.createMediaStreamSource(stream).connect(microphone);
    await resumeContext(context, START_TIMEOUT_MS).catch((error: unknown) => {
      const isSilent = error instanceof NoSoundOutputError;
      throw new AudioCaptureError(isSilent ? "noSoundOutput" : "failed", error);
    });

    // `release` closes the context, which also changes its state. The check keeps this from
    // looking like an interruption.
    const interrupted = () => {
      if (!ending) options.onInterrupted?.(false);
    };
    for (const track of stream.getAudioTracks()) {
      // A track that is muted from the start is waited for; only a later mute counts as an
      // interruption.
      await whenHeard(track);
      for (const event of ["ended", "mute"]) track.addEventListener(event, interrupted);
    }
    context.addEventListener("statechange", () => {
      if (context.state !== "running") interrupted();
    });

    return {
      stop: () => {
        ending ??= (async () => {
          // The context must stay open until the worklet has handed over its last samples. If they
          // don't come in time, only they are missing: the recording is still finished.
          microphone.port.postMessage("end");
          await withinLimit(last, LAST_SAMPLES_TIMEOUT_MS).catch(() => undefined);
          await Promise.all([recording.finish(), release()]);
        })();
        return ending;
      },
      cancel: () => {
        // After a `stop` the recording is kept, and the caller just waits for that `stop`.
        if (!ending) recording.cancel();
        ending ??= release();
        return ending;
      },
    };
  } catch (error) {
    recording.cancel();
    await release();
    throw error instanceof AudioCaptureError ? error : new AudioCaptureError("failed", error);
  }
}
