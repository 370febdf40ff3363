import { playToEnd } from "#/platform/audioPlayback/playToEnd";
import type { Play } from "#/platform/audioPlayback/types";
import type { SpeechStream, SpeechStreamOptions } from "#/platform/speechStream/types";
import { cancellation, isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

const STREAMING_TRIES = 2;
const MOST_REPLAYABLE = 50;

interface SpeechMeans {
  stream: SpeechStream;
  play: Play;
  /** How to ask the backend for this text's speech. */
  describeStream(
    request: StreamingTtsRequest,
  ): Promise<Pick<SpeechStreamOptions, "endpoint" | "headers" | "body" | "send">>;
  /** Has the whole speech made and gives what `play` takes. Missing where streaming asks for the very same. */
  generate?(request: StreamingTtsRequest, signal: AbortSignal): Promise<string>;
  discard(source: string): Promise<void>;
  onStreamed(request: StreamingTtsRequest): void;
}

function throwIfOver(turn: AbortSignal): void {
  if (turn.aborted) throw cancellation();
}

/**
 * Speaks one text at a time: each speech first ends the one before it, whoever asked for that.
 * A speech that was ended rejects with the cancellation error.
 */
export class SpeechTurns {
  private current: AbortController | null = null;
  /** Sounds that were heard to their end, by request key. */
  private readonly replayable = new Map<string, string>();

  constructor(private readonly means: SpeechMeans) {}

  async cancel(): Promise<void> {
    this.current?.abort();
    this.current = null;
    await this.means.stream.cancel();
  }

  /** Speaks by streaming alone. `generated`: the backend made new speech for it. */
  async playStreamed(request: StreamingTtsRequest): Promise<{ generated: boolean }> {
    return this.stream(request, await this.begin());
  }

  /** Speaks by streaming. Where that fails it is tried once more, and then with the whole speech at once. */
  async speak(request: StreamingTtsRequest, onTryAgain?: () => void): Promise<void> {
    const { generate, onStreamed, stream } = this.means;
    const turn = await this.begin();
    for (let tries = 0; tries < STREAMING_TRIES; tries += 1) {
      try {
        const { generated } = await this.stream(request, turn);
        if (generated) onStreamed(request);
        return;
      } catch (error) {
        throwIfOver(turn);
        if (isStreamingTtsCancellation(error) || !generate) throw error;
        await stream.cancel();
        throwIfOver(turn);
        onTryAgain?.();
      }
    }
    if (generate) await this.speakWhole(request, turn, generate);
  }

  private async begin(): Promise<AbortSignal> {
    const turn = new AbortController();
    const ending = this.cancel();
    this.current = turn;
    await ending;
    throwIfOver(turn.signal);
    return turn.signal;
  }

  private async stream(
    request: StreamingTtsRequest,
    turn: AbortSignal,
  ): Promise<{ generated: boolean }> {
    if (await this.replay(request, turn)) return { generated: false };
    const { stream } = this.means;
    const stopListening = stream.onStarted(({ playbackId }) => {
      if (playbackId === request.playbackId && !turn.aborted) request.onPlaybackStart?.();
    });
    try {
      const description = await this.means.describeStream(request);
      throwIfOver(turn);
      return await stream.play({
        ...description,
        playbackId: request.playbackId,
        cacheKey: request.requestKey,
        handsFreeAudioMode: request.handsFreeAudioMode ?? false,
        speed: request.speed ?? 1,
      });
    } catch (error) {
      const isCancelled = (error as { code?: unknown } | null)?.code === "CANCELLED";
      throw isCancelled || turn.aborted ? cancellation() : error;
    } finally {
      stopListening();
    }
  }

  /** Gives false when there is nothing to replay, or it can't be played any more. */
  private async replay(request: StreamingTtsRequest, turn: AbortSignal): Promise<boolean> {
    const source = this.replayable.get(request.requestKey);
    if (source === undefined) return false;
    try {
      await this.playWhole(source, request, turn);
      return true;
    } catch (error) {
      this.forget(request.requestKey);
      if (isStreamingTtsCancellation(error)) throw error;
      return false;
    }
  }

  private async speakWhole(
    request: StreamingTtsRequest,
    turn: AbortSignal,
    generate: NonNullable<SpeechMeans["generate"]>,
  ): Promise<void> {
    let source: string;
    try {
      source = await generate(request, turn);
    } catch (error) {
      throwIfOver(turn);
      throw error;
    }
    try {
      throwIfOver(turn);
      await this.playWhole(source, request, turn);
    } catch (error) {
      this.means.discard(source).catch(() => undefined);
      throw error;
    }
    this.replayable.set(request.requestKey, source);
    const [oldest] = this.replayable.keys();
    if (oldest !== undefined && this.replayable.size > MOST_REPLAYABLE) this.forget(oldest);
  }

  private playWhole(
    source: string,
    { speed, onPlaybackStart }: StreamingTtsRequest,
    turn: AbortSignal,
  ): Promise<void> {
    return playToEnd(this.means.play, source, { speed, onStarted: onPlaybackStart }, turn);
  }

  private forget(requestKey: string): void {
    const source = this.replayable.get(requestKey);
    this.replayable.delete(requestKey);
    if (source !== undefined) this.means.discard(source).catch(() => undefined);
  }
}
