import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { SpeechOutput, SpeechStreamMeans } from "./createSpeechStream";

/** A page that nobody has touched yet may not make a sound, and never learns that. */
const LONGEST_RESUME_MS = 1000;
/** After a gap in the network so much is gathered first, that it doesn't stutter. */
const REFILL_SECONDS = 0.3;

let shared: AudioContext | null = null;

async function contextAt(sampleRate: number): Promise<AudioContext> {
  if (shared?.sampleRate !== sampleRate) {
    void shared?.close();
    shared = new AudioContext({ sampleRate, latencyHint: "interactive" });
  }
  const context = shared;
  await withinLimit(context.resume(), LONGEST_RESUME_MS).catch(() => {
    throw new DOMException("The page may not play sound yet", "NotAllowedError");
  });
  return context;
}

export const openBrowserOutput = (async (sampleRate, { speed }): Promise<SpeechOutput | null> => {
  // Here another speed would change the pitch of the voice too.
  if (speed !== 1) return null;
  const context = await contextAt(sampleRate);
  const playing = new Set<AudioBufferSourceNode>();
  let end = 0;
  let onSilence = () => {};

  function stop(): void {
    for (const node of playing) {
      node.onended = null;
      node.stop();
    }
    playing.clear();
  }

  return {
    write: (samples) => {
      const buffer = context.createBuffer(1, samples.length, sampleRate);
      buffer.copyToChannel(samples, 0);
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
    },
    finish: async () => {
      if (playing.size > 0) await new Promise<void>((resolve) => (onSilence = resolve));
    },
    stop,
  };
}) satisfies SpeechStreamMeans["open"];
