import { audioMode } from "#/platform/audioMode";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import { AudioCaptureError } from "./AudioCaptureError";
import { createRecording } from "./recording";
import type { Capture, CaptureOptions } from "./types";

const START_TIMEOUT_MS = 3000;
const LAST_SAMPLES_TIMEOUT_MS = 300;

/** Runs on the browser's audio thread: gathers 20 ms, then hands them over; answers "end" with the rest. */
const WORKLET = `
registerProcessor("microphone", class extends AudioWorkletProcessor {
  constructor() {
    super();
    this.samples = new Float32Array(Math.round(sampleRate / 50));
    this.count = 0;
    this.running = true;
    this.port.onmessage = () => {
      this.port.postMessage(this.samples.slice(0, this.count));
      this.port.postMessage(null);
      this.running = false;
    };
  }
  process(inputs) {
    const channels = inputs[0];
    const length = channels.length > 0 ? channels[0].length : 0;
    for (let index = 0; index < length && this.running; index += 1) {
      let sum = 0;
      for (const channel of channels) sum += channel[index];
      this.samples[this.count] = sum / channels.length;
      this.count += 1;
      if (this.count === this.samples.length) {
        this.port.postMessage(this.samples.slice());
        this.count = 0;
      }
    }
    return this.running;
  }
});`;

async function openMicrophone(): Promise<MediaStream> {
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
    const name = error instanceof DOMException ? error.name : "";
    if (name === "NotAllowedError" || name === "SecurityError")
      throw new AudioCaptureError("denied", error);
    throw new AudioCaptureError(name === "NotFoundError" ? "noMicrophone" : "failed", error);
  }
}

async function addWorklet(context: AudioContext): Promise<void> {
  const address = URL.createObjectURL(new Blob([WORKLET], { type: "text/javascript" }));
  try {
    await context.audioWorklet.addModule(address);
  } finally {
    URL.revokeObjectURL(address);
  }
}

export async function startCapture(options: CaptureOptions): Promise<Capture> {
  const context = new AudioContext({ latencyHint: "interactive" });
  // Takes about as long as the microphone, so both are made ready at the same time.
  const worklet = addWorklet(context).then(
    () => null,
    (error: unknown) => ({ error }),
  );
  const stopListening = audioMode.listen();
  const stream = await openMicrophone().catch(async (error: unknown) => {
    stopListening();
    await context.close();
    throw error;
  });
  const recording = createRecording(options);
  let ending: Promise<void> | null = null;

  async function release(): Promise<void> {
    for (const track of stream.getTracks()) track.stop();
    stopListening();
    if (context.state !== "closed") await context.close();
  }

  try {
    const failure = await worklet;
    if (failure) throw failure.error;
    const microphone = new AudioWorkletNode(context, "microphone", { numberOfOutputs: 0 });
    let onLast = () => {};
    const last = new Promise<void>((resolve) => {
      onLast = resolve;
    });
    microphone.port.onmessage = ({ data }: MessageEvent<Float32Array | null>) => {
      if (data) recording.push(data, context.sampleRate);
      else onLast();
    };
    context.createMediaStreamSource(stream).connect(microphone);
    // A context that no gesture allowed stays silent without an error.
    await withinLimit(context.resume(), START_TIMEOUT_MS);

    stream.getAudioTracks()[0]?.addEventListener("ended", () => {
      if (!ending) options.onInterrupted?.();
    });

    return {
      stop: () => {
        ending ??= (async () => {
          microphone.port.postMessage("end");
          await withinLimit(last, LAST_SAMPLES_TIMEOUT_MS).catch(() => undefined);
          await Promise.all([recording.finish(), release()]);
        })();
        return ending;
      },
      cancel: () => {
        if (!ending) recording.cancel();
        ending ??= release();
        return ending;
      },
    };
  } catch (error) {
    recording.cancel();
    await release();
    throw new AudioCaptureError("failed", error);
  }
}
