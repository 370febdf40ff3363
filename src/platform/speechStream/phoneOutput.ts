/*
 * Plays streamed samples on phones through a queue of buffers in one shared audio context. Outputs
 * share the context while the sample rate stays the same, and the count of playing outputs decides
 * when it is suspended.
 */
import { AudioContext, AudioManager } from "#/platform/audioPlayback/phoneAudio";
import type { SpeechOutput, SpeechStreamMeans } from "./createSpeechStream";

let shared: InstanceType<typeof AudioContext> | null = null;
let playing = 0;

export const openPhoneOutput = (async (
  sampleRate,
  { speed, handsFreeAudioMode },
): Promise<SpeechOutput> => {
  if (!handsFreeAudioMode)
    AudioManager.setAudioSessionOptions({ iosCategory: "playback", iosMode: "spokenAudio" });
  // Speech at 24000 Hz after one at 44100 Hz gets a new context; a second one at 24000 Hz uses it
  // again.
  if (shared?.sampleRate !== sampleRate) {
    void shared?.close();
    // Queued buffers are played at the rate of their context.
    shared = new AudioContext({ sampleRate });
  }
  const context = shared;
  playing += 1;
  await context.resume();

  const node = context.createBufferQueueSource({ pitchCorrection: speed !== 1 });
  node.playbackRate.value = speed;
  node.connect(context.destination);
  // Buffers that were queued and haven't ended yet.
  let waiting = 0;
  let isStopped = false;
  let onSilence = () => {};
  node.onBufferEnded = () => {
    waiting -= 1;
    if (waiting === 0) onSilence();
  };

  function stop(): void {
    // finish calls stop as well, so a later stop must not lower the shared count twice.
    if (isStopped) return;
    isStopped = true;
    node.onBufferEnded = null;
    node.stop();
    node.disconnect();
    playing -= 1;
    // A running context keeps the phone's audio, and other apps' music, waiting.
    if (playing === 0) context.suspend().catch(() => undefined);
  }

  let isStarted = false;
  return {
    write: (samples) => {
      const buffer = context.createBuffer(1, samples.length, sampleRate);
      buffer.copyToChannel(samples, 0);
      node.enqueueBuffer(buffer);
      waiting += 1;
      // The node is started once, after its first buffer is queued.
      if (!isStarted) node.start();
      isStarted = true;
    },
    finish: async () => {
      // With nothing queued, no buffer would end and the promise would stay pending.
      if (waiting > 0) await new Promise<void>((resolve) => (onSilence = resolve));
      stop();
    },
    stop,
  };
}) satisfies SpeechStreamMeans["open"];
