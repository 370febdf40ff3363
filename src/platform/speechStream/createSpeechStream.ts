import { playToEnd } from "#/platform/audioPlayback/playToEnd";
import type { Play } from "#/platform/audioPlayback/types";
import type { KeptSounds } from "#/platform/keptSounds/types";
import type { Loudspeaker, SoundStream } from "#/platform/loudspeaker/types";
import { joinBytes } from "#/platform/pcm/frames";
import { withinLimit } from "#/platform/scheduling/withinLimit";
import type { SpeechStream, SpeechStreamOptions } from "./types";
import { NotWavError, WavReader } from "#/platform/pcm/WavReader";

/** Longest time without a byte. */
const LONGEST_SILENCE_MS = 20_000;
const MOST_KEPT = 30;

export interface SpeechStreamMeans {
  ask(
    options: SpeechStreamOptions,
    signal: AbortSignal,
  ): Promise<Pick<Response, "ok" | "status" | "body">>;
  open: Loudspeaker["open"];
  play: Play;
  sounds: Pick<KeptSounds, "keep" | "remove">;
}

const cancelled = () => Object.assign(new Error("The speech was cancelled"), { code: "CANCELLED" });

export function createSpeechStream({ ask, open, play, sounds }: SpeechStreamMeans): SpeechStream {
  const listeners = new Set<(event: { playbackId: string }) => void>();
  /** Whole speeches, by cache key. */
  const kept = new Map<string, string>();
  let current: AbortController | null = null;

  async function keep(cacheKey: string, pieces: Uint8Array[]): Promise<void> {
    kept.set(cacheKey, await sounds.keep(joinBytes(pieces)));
    const [oldest] = kept;
    if (!oldest || kept.size <= MOST_KEPT) return;
    kept.delete(oldest[0]);
    await sounds.remove(oldest[1]);
  }

  function playWhole(
    source: string,
    { speed, playbackId }: SpeechStreamOptions,
    signal: AbortSignal,
  ): Promise<void> {
    return playToEnd(play, source, { speed, onStarted: () => tellStart(playbackId) }, signal);
  }

  function tellStart(playbackId: string): void {
    for (const listener of listeners) listener({ playbackId });
  }

  async function replay(options: SpeechStreamOptions, signal: AbortSignal): Promise<boolean> {
    const source = kept.get(options.cacheKey);
    if (source === undefined) return false;
    try {
      await playWhole(source, options, signal);
      return true;
    } catch {
      // Removed meanwhile, as after a sign-out.
      kept.delete(options.cacheKey);
      return false;
    }
  }

  async function stream(options: SpeechStreamOptions, signal: AbortSignal): Promise<void> {
    const pieces: Uint8Array[] = [];
    const wav = new WavReader();
    /** null: only the whole sound can be played. */
    let output: SoundStream | null | undefined;
    signal.addEventListener("abort", () => output?.stop());

    await receive(options, signal, async (piece) => {
      pieces.push(piece);
      const samples = output === null ? null : readSamples(wav, piece);
      if (samples?.length === 0) return;
      const isFirst = output === undefined;
      if (isFirst) output = samples && (await open(wav.sampleRate, options.speed));
      if (signal.aborted) return output?.stop();
      if (!samples || !output) return;
      output.write(samples);
      if (isFirst) tellStart(options.playbackId);
    });

    const keeping = keep(options.cacheKey, pieces);
    if (output) {
      keeping.catch(() => undefined);
      return output.finish();
    }
    await keeping;
    return playWhole(kept.get(options.cacheKey) ?? "", options, signal);
  }

  async function receive(
    options: SpeechStreamOptions,
    signal: AbortSignal,
    take: (piece: Uint8Array) => Promise<void>,
  ): Promise<void> {
    const response = await withinLimit(ask(options, signal), LONGEST_SILENCE_MS);
    const reader = response.ok ? response.body?.getReader() : undefined;
    if (!reader) throw new Error(`No speech was sent (${response.status})`);
    for (let count = 0; ; count += 1) {
      const { done, value } = await withinLimit(reader.read(), LONGEST_SILENCE_MS);
      if (done && count === 0) throw new Error("The speech was empty");
      if (done || signal.aborted) return;
      await take(value);
    }
  }

  async function cancel(): Promise<void> {
    current?.abort();
    current = null;
  }

  return {
    cancel,
    onStarted: (listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    play: async (options) => {
      await cancel();
      const run = new AbortController();
      current = run;
      const interruption = new Promise<never>((_, reject) =>
        run.signal.addEventListener("abort", () => reject(cancelled())),
      );
      const speech = replay(options, run.signal).then(async (isReplayed) => {
        if (!isReplayed && !run.signal.aborted) await stream(options, run.signal);
        return { generated: !isReplayed };
      });
      try {
        return await Promise.race([interruption, speech]);
      } catch (error) {
        // Lets go of the connection and the loudspeaker.
        if (current === run) await cancel();
        throw error;
      }
    },
  };
}

/** null when only the whole sound can be played. */
function readSamples(wav: WavReader, piece: Uint8Array): Float32Array<ArrayBuffer> | null {
  try {
    return wav.read(piece);
  } catch (error) {
    if (error instanceof NotWavError) return null;
    throw error;
  }
}
