import { createResampler } from "#/platform/pcm/resampler";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { SpeechOutput, SpeechStreamMeans } from "./createSpeechStream";

const LONGEST_RESUME_MS = 5000;
const IDLE_MS = 10_000;
/** After a gap in the network so much is gathered first, that it doesn't stutter. */
const REFILL_SECONDS = 0.3;

let shared: AudioContext | null = null;
let idleTimer: ReturnType<typeof setTimeout> | undefined;
const speaking = new Set<SpeechOutput>();

async function wake(): Promise<AudioContext> {
  clearTimeout(idleTimer);
  const context = (shared ??= new AudioContext({ latencyHint: "interactive" }));
  await withinLimit(context.resume(), LONGEST_RESUME_MS);
  return context;
}

/** A running context costs power, also while it is silent. */
function sleepSoon(): void {
  clearTimeout(idleTimer);
  idleTimer = setTimeout(() => {
    if (speaking.size === 0) void shared?.suspend();
  }, IDLE_MS);
}

// Some browsers let sound begin only within a press, not when the speech has arrived after it.
// The loudspeaker then also starts while the request is under way.
document.addEventListener("click", () => void wake().then(sleepSoon, sleepSoon), {
  capture: true,
  once: true,
});

/** iPhones set to silent mute a page's own sounds, unless it says that it plays something. */
function setAudioSession(type: "playback" | "auto"): void {
  const { audioSession } = navigator as { audioSession?: { type: string } };
  if (audioSession) audioSession.type = type;
}

export const openBrowserOutput = (async (
  sampleRate,
  { speed, handsFreeAudioMode },
): Promise<SpeechOutput | null> => {
  // Here another speed would change the pitch of the voice too.
  if (speed !== 1) return null;
  // A page that nobody has touched yet would wait until somebody does.
  if (navigator.userActivation?.hasBeenActive === false)
    throw new DOMException("The page may not make a sound yet", "NotAllowedError");
  const context = await wake();
  // Said for good, it would keep the page from listening.
  if (!handsFreeAudioMode) setAudioSession("playback");

  const resampler = createResampler(sampleRate, context.sampleRate);
  const playing = new Set<AudioBufferSourceNode>();
  let end = 0;
  let onSilence = () => {};

  function playNext(samples: Float32Array): void {
    if (samples.length === 0) return;
    const buffer = context.createBuffer(1, samples.length, context.sampleRate);
    buffer.getChannelData(0).set(samples);
    const node = new AudioBufferSourceNode(context, { buffer });
    node.connect(context.destination);
    const now = context.currentTime;
    const start = end >= now ? end : now + (end === 0 ? 0 : REFILL_SECONDS);
    node.start(start);
    end = start + buffer.duration;
    playing.add(node);
    node.onended = () => {
      playing.delete(node);
      if (playing.size === 0) onSilence();
    };
  }

  function stop(): void {
    for (const node of playing) {
      node.onended = null;
      node.stop();
    }
    playing.clear();
    if (!speaking.delete(output)) return;
    if (speaking.size === 0) setAudioSession("auto");
    sleepSoon();
  }

  const output: SpeechOutput = {
    write: (samples) => playNext(resampler.push(samples)),
    finish: async () => {
      playNext(resampler.finish());
      if (playing.size > 0) await new Promise<void>((resolve) => (onSilence = resolve));
      stop();
    },
    stop,
  };
  speaking.add(output);
  return output;
}) satisfies SpeechStreamMeans["open"];
