import { audioMode } from "#/platform/audioMode";
import { createResampler } from "#/platform/pcm/resampler";
import { createTimeStretcher } from "#/platform/pcm/timeStretcher";
import { type VoiceTurn, voice } from "#/platform/voice/voice";
import { resumeContext } from "./resumeContext";
import { type Loudspeaker, REFILL_SECONDS, type SoundStream } from "./types";

const LONGEST_RESUME_MS = 5000;
const IDLE_MS = 10_000;

let shared: AudioContext | null = null;
let idleTimer: ReturnType<typeof setTimeout> | undefined;
const streams = new Set<SoundStream>();

function create(): AudioContext {
  const context = new AudioContext({ latencyHint: "interactive" });
  // Interrupted by a call or a locked screen. Some browsers never play through this context again, though they report
  // it as running.
  context.addEventListener("statechange", () => {
    if ((context.state as string) !== "interrupted") return;
    voice.silence();
    if (shared === context) shared = null;
    void context.close();
  });
  return context;
}

async function start(): Promise<AudioContext> {
  clearTimeout(idleTimer);
  const context = (shared ??= create());
  await resumeContext(context, LONGEST_RESUME_MS);
  return context;
}

/** A running context uses power even while it is silent. */
function sleepSoon(): void {
  clearTimeout(idleTimer);
  idleTimer = setTimeout(() => {
    if (streams.size === 0) void shared?.suspend();
  }, IDLE_MS);
}

const wake = () => start().then(sleepSoon, sleepSoon);

// Some browsers let a context start only during a press, not later when the speech arrives. Starting it here also lets
// the loudspeaker start while the request is still running.
const wakeByPress = () => {
  if (!shared) void wake();
};
document.addEventListener("click", wakeByPress, { capture: true });

async function open(
  sampleRate: number,
  speed: number,
  { signal }: VoiceTurn,
): Promise<SoundStream> {
  // Otherwise `start` would wait until the user touches the page.
  if (navigator.userActivation?.hasBeenActive === false)
    throw new DOMException("The page may not make a sound yet", "NotAllowedError");
  const context = await start();
  const stopSpeaking = audioMode.speak();
  const stretcher = createTimeStretcher(sampleRate, speed);
  const resampler = createResampler(sampleRate, context.sampleRate);
  const playing = new Set<AudioBufferSourceNode>();
  let end = 0;
  let onSilence = () => {};

  function playNext(samples: Float32Array): void {
    if (samples.length === 0 || !streams.has(stream)) return;
    const buffer = context.createBuffer(1, samples.length, context.sampleRate);
    buffer.getChannelData(0).set(samples);
    const node = new AudioBufferSourceNode(context, { buffer });
    node.connect(context.destination);
    const now = context.currentTime;
    const begin = end >= now ? end : now + (end === 0 ? 0 : REFILL_SECONDS);
    node.start(begin);
    end = begin + buffer.duration;
    playing.add(node);
    node.onended = () => {
      playing.delete(node);
      if (playing.size === 0) onSilence();
    };
  }

  const stream: SoundStream = {
    write: (samples) => playNext(resampler.push(stretcher.push(samples))),
    finish: async () => {
      playNext(resampler.push(stretcher.finish()));
      playNext(resampler.finish());
      if (playing.size > 0) await new Promise<void>((resolve) => (onSilence = resolve));
      stream.stop();
    },
    stop: () => {
      if (!streams.delete(stream)) return;
      for (const node of playing) {
        node.onended = null;
        node.stop();
      }
      playing.clear();
      onSilence();
      signal.removeEventListener("abort", stream.stop);
      stopSpeaking();
      sleepSoon();
    },
  };
  streams.add(stream);
  signal.addEventListener("abort", stream.stop);
  if (signal.aborted) stream.stop();
  return stream;
}

export const loudspeaker = { open, wake } satisfies Loudspeaker;
