import { openPhoneOutput, STRETCHER_SECONDS } from "#/platform/audioPlayback/phoneOutput";
import { createResampler } from "#/platform/pcm/resampler";
import type { VoiceTurn } from "#/platform/voice/voice";
import { type Loudspeaker, REFILL_SECONDS, type SoundStream } from "./types";

async function open(
  sampleRate: number,
  speed: number,
  { signal }: VoiceTurn,
): Promise<SoundStream> {
  let failure: Error | undefined;
  const { context, release } = await openPhoneOutput((error) => {
    failure = error;
    stream.stop();
  });
  const resampler = createResampler(sampleRate, context.sampleRate);
  const node = context.createBufferQueueSource({ pitchCorrection: speed !== 1 });
  node.playbackRate.value = speed;
  node.connect(context.destination);
  let isOpen = true;
  let isStarted = false;
  /** The id of the last enqueued buffer, until it has been played. */
  let newest: string | undefined;
  let onSilence = () => {};
  node.onBufferEnded = ({ bufferId }) => {
    if (bufferId !== newest) return;
    newest = undefined;
    onSilence();
  };

  function enqueue(samples: Float32Array): void {
    if (samples.length === 0 || !isOpen) return;
    const buffer = context.createBuffer(1, samples.length, context.sampleRate);
    buffer.getChannelData(0).set(samples);
    newest = node.enqueueBuffer(buffer);
    // The offset is passed since `start` rejects its own default.
    if (!isStarted) node.start(0, 0);
    isStarted = true;
  }

  function enqueueSilence(seconds: number): void {
    const length = Math.round(seconds * context.sampleRate);
    newest = node.enqueueBuffer(context.createBuffer(1, length, context.sampleRate));
  }

  const stream: SoundStream = {
    write: (samples) => {
      if (isStarted && isOpen && newest === undefined) enqueueSilence(REFILL_SECONDS * speed);
      enqueue(resampler.push(samples));
    },
    finish: async () => {
      enqueue(resampler.finish());
      if (isStarted && isOpen && speed !== 1) enqueueSilence(STRETCHER_SECONDS);
      if (newest !== undefined) await new Promise<void>((resolve) => (onSilence = resolve));
      stream.stop();
      if (failure) throw failure;
    },
    stop: () => {
      if (!isOpen) return;
      isOpen = false;
      signal.removeEventListener("abort", stream.stop);
      node.onBufferEnded = null;
      if (isStarted) {
        // A node ends only while it has something to play, and is never freed otherwise.
        node.enqueueBuffer(context.createBuffer(1, 1, context.sampleRate));
        node.stop();
      }
      release();
      newest = undefined;
      onSilence();
    },
  };
  signal.addEventListener("abort", stream.stop);
  if (signal.aborted) stream.stop();
  return stream;
}

export const loudspeaker = {
  open,
  // Does nothing: a running context would pause other apps' music even without a sound.
  wake: async () => {},
} satisfies Loudspeaker;
