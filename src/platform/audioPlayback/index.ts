/*
 * Each `play` loads and decodes its sound, opens the phone's output and starts a node on it. The
 * promise resolves when the node ends, and rejects on an abort, a failed load or a lost output.
 * All of these go through one `end`, where the first outcome wins and the output is released.
 * `prepareToPlay` and `holdToPlay` fill the cache from which `load` takes the bytes of a path.
 */
import { files } from "#/platform/files";
import { cancellation } from "#/platform/speechStream/cancellation";
import { decodeAudioData } from "./phoneAudio";
import { fillInLength } from "#/platform/pcm/WavReader";
import { openPhoneOutput, OUTPUT_RATE, type PhoneOutput, STRETCHER_SECONDS } from "./phoneOutput";
import { ReadAhead } from "./ReadAhead";
import type { HoldToPlay, Play, PrepareToPlay } from "./types";

/**
 * Anything else, a number or another string, skips the cache and goes straight to the decoder.
 */
const isPath = (source: string | number): source is string =>
  typeof source === "string" && source.startsWith("/");

const readAhead = new ReadAhead((path) => files.read(path));
export const prepareToPlay = readAhead.prepare satisfies PrepareToPlay;
export const holdToPlay = ((path, sound) =>
  readAhead.hold(path, Promise.resolve(sound))) satisfies HoldToPlay;
export const { isHeld: isHeldToPlay } = readAhead;

type Sound = Awaited<ReturnType<typeof decodeAudioData>>;

/** Buffers being decoded. The native decoder holds no reference to them, so they could be garbage-collected. */
const decoding = new Set<ArrayBuffer>();

async function load(source: string | number): Promise<Sound> {
  if (!isPath(source)) return decodeAudioData(source, OUTPUT_RATE);
  // Recordings have no file extension, so the decoder gets their bytes: a copy, since `fillInLength` changes them.
  const bytes = fillInLength((await readAhead.take(source)).slice()).buffer;
  decoding.add(bytes);
  return decodeAudioData(bytes, OUTPUT_RATE).finally(() => decoding.delete(bytes));
}

function followWithSilence(context: PhoneOutput["context"], sound: Sound): Sound {
  const { numberOfChannels, length, sampleRate } = sound;
  // At 44,100 samples a second, 0.12 s makes 5292 more per channel. A new buffer is all zeros, so
  // copying the sound to its start leaves silence behind it.
  const silence = Math.round(STRETCHER_SECONDS * sampleRate);
  const longer = context.createBuffer(numberOfChannels, length + silence, sampleRate);
  for (let channel = 0; channel < numberOfChannels; channel += 1)
    longer.getChannelData(channel).set(sound.getChannelData(channel));
  return longer;
}

/** Starts the sound and returns a function that stops it. */
function begin(
  { context }: PhoneOutput,
  sound: Sound,
  speed: number,
  onEnded: () => void,
): () => void {
  const node = context.createBufferSource({ pitchCorrection: speed !== 1 });
  // At normal speed no stretcher is used, so nothing is held back.
  node.buffer = speed === 1 ? sound : followWithSilence(context, sound);
  node.playbackRate.value = speed;
  node.connect(context.destination);
  node.onEnded = onEnded;
  node.start();
  return () => {
    // Stopping must not be reported as the sound's own end.
    node.onEnded = null;
    // Not `disconnect`: a disconnected node never ends, and is never freed.
    node.stop();
  };
}

export const play = ((source, { signal }, { speed, onStarted } = {}) =>
  new Promise<void>((resolve, reject) => {
    if (signal.aborted) return reject(cancellation());
    let isOver = false;
    let output: PhoneOutput | undefined;
    let fallSilent = () => {};
    const cancel = () => end(() => reject(cancellation()));
    const fail = (error: unknown) => end(() => reject(error));
    signal.addEventListener("abort", cancel);

    // Marks the sound as over before the cleanup, so a later abort, error or end changes nothing.
    // Until `begin` has run, `fallSilent` does nothing.
    function end(settle: () => void): void {
      if (isOver) return;
      isOver = true;
      signal.removeEventListener("abort", cancel);
      fallSilent();
      output?.release();
      settle();
    }

    async function start(): Promise<void> {
      const sound = await load(source);
      if (isOver) return;
      output = await openPhoneOutput(fail);
      // An abort during the opening ran `end` while `output` was still unset, so the release has
      // to happen here.
      if (isOver) return output.release();
      // A missing speed or 0 means normal speed.
      fallSilent = begin(output, sound, speed || 1, () => end(resolve));
      onStarted?.();
    }
    start().catch((error: unknown) => {
      // The cached bytes may be the cause, so the next try reads the file again.
      if (isPath(source)) readAhead.forget(source);
      fail(error);
    });
  })) satisfies Play;
