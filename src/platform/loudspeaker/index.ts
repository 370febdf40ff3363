import { audioMode } from "#/platform/audioMode";
import { AudioContext } from "#/platform/audioPlayback/phoneAudio";
import type { VoiceTurn } from "#/platform/voice/voice";
import type { Loudspeaker, SoundStream } from "./types";

interface Output {
  context: InstanceType<typeof AudioContext>;
  streams: Set<SoundStream>;
}

/** Queued buffers are played at the rate of their context, so each rate has its own. */
const outputs = new Map<number, Output>();

async function open(
  sampleRate: number,
  speed: number,
  { signal }: VoiceTurn,
): Promise<SoundStream> {
  const output = outputs.get(sampleRate) ?? {
    context: new AudioContext({ sampleRate }),
    streams: new Set(),
  };
  outputs.set(sampleRate, output);
  const { context, streams } = output;

  const node = context.createBufferQueueSource({ pitchCorrection: speed !== 1 });
  node.playbackRate.value = speed;
  node.connect(context.destination);
  let waiting = 0;
  let isStarted = false;
  let onSilence = () => {};
  node.onBufferEnded = () => {
    waiting -= 1;
    if (waiting === 0) onSilence();
  };

  const stream: SoundStream = {
    write: (samples) => {
      if (samples.length === 0 || !streams.has(stream)) return;
      const buffer = context.createBuffer(1, samples.length, sampleRate);
      buffer.copyToChannel(samples, 0);
      node.enqueueBuffer(buffer);
      waiting += 1;
      if (!isStarted) node.start();
      isStarted = true;
    },
    finish: async () => {
      if (waiting > 0) await new Promise<void>((resolve) => (onSilence = resolve));
      stream.stop();
    },
    stop: () => {
      if (!streams.delete(stream)) return;
      signal.removeEventListener("abort", stream.stop);
      stopSpeaking();
      node.onBufferEnded = null;
      if (isStarted) node.stop();
      node.disconnect();
      waiting = 0;
      onSilence();
      // A running context keeps the phone's audio, and other apps' music, waiting.
      if (streams.size === 0) context.suspend().catch(() => undefined);
    },
  };
  const stopSpeaking = audioMode.speak();
  streams.add(stream);
  signal.addEventListener("abort", stream.stop);
  try {
    await context.resume();
  } catch (error) {
    stream.stop();
    throw error;
  }
  if (signal.aborted) stream.stop();
  return stream;
}

export const loudspeaker = {
  open,
  // Running without a sound it would silence other apps' music.
  wake: async () => {},
} satisfies Loudspeaker;
