import { audioMode } from "#/platform/audioMode";
import { files } from "#/platform/files";
import { cancellation } from "#/platform/speechStream/cancellation";
import { AudioContext } from "./phoneAudio";
import { ReadAhead } from "./ReadAhead";
import type { Play, PrepareToPlay } from "./types";

let shared: InstanceType<typeof AudioContext> | null = null;
let playing = 0;

const isPath = (source: string | number): source is string =>
  typeof source === "string" && source.startsWith("/");

// Not decoded yet: that takes an audio context, which silences other apps' music.
const readAhead = new ReadAhead((path) => files.read(path));
export const prepareToPlay = readAhead.prepare satisfies PrepareToPlay;

async function load(context: InstanceType<typeof AudioContext>, source: string | number) {
  if (!isPath(source)) return context.decodeAudioData(source);
  // Recordings carry no extension, so the decoder gets the bytes rather than the name: its own copy.
  return context.decodeAudioData((await readAhead.take(source)).slice().buffer);
}

export const play = ((source, { signal }, { speed, onStarted } = {}) =>
  new Promise<void>((resolve, reject) => {
    if (signal.aborted) return reject(cancellation());
    let isOver = false;
    let node: ReturnType<InstanceType<typeof AudioContext>["createBufferSource"]> | null = null;
    const cancel = () => end(() => reject(cancellation()));
    signal.addEventListener("abort", cancel);

    function end(settle: () => void): void {
      if (isOver) return;
      isOver = true;
      signal.removeEventListener("abort", cancel);
      if (node) {
        node.onEnded = null;
        node.stop();
        node.disconnect();
        playing -= 1;
        // A running context keeps the phone's audio, and other apps' music, waiting.
        if (playing === 0) shared?.suspend().catch(() => undefined);
      }
      settle();
    }

    async function begin(): Promise<void> {
      const context = (shared ??= new AudioContext());
      const buffer = await load(context, source);
      if (isOver) return;
      audioMode.speak();
      await context.resume();
      if (isOver) return;
      node = context.createBufferSource({ pitchCorrection: true });
      playing += 1;
      node.buffer = buffer;
      node.playbackRate.value = speed || 1;
      node.connect(context.destination);
      node.onEnded = () => end(resolve);
      node.start();
      onStarted?.();
    }
    begin().catch((error: unknown) => {
      if (isPath(source)) readAhead.forget(source);
      end(() => reject(error));
    });
  })) satisfies Play;
