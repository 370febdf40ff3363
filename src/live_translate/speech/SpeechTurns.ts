import type { Play } from "#/platform/audioPlayback/types";
import type { KeptSounds } from "#/platform/keptSounds/types";
import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import type { SpeechRequest, SpeechStream } from "#/platform/speechStream/types";
import { cancellation, isStreamingTtsCancellation } from "#/platform/speechStream/cancellation";
import type { Voice, VoiceTurn } from "#/platform/voice/voice";
import { KeptSpeech } from "./KeptSpeech";
import type { StreamingTtsRequest } from "./StreamingTtsRequest";

const STREAMING_TRIES = 2;

interface SpeechMeans {
  voice: Pick<Voice, "take">;
  stream: SpeechStream;
  play: Play;
  sounds: Pick<KeptSounds, "keep" | "remove">;
  /** Describes the backend request for a text's speech. */
  describe(request: StreamingTtsRequest): SpeechRequest;
  /**
   * Requests the speech as a whole and gives a source for `play`. Missing on the web, where streaming sends the same
   * request.
   */
  generate?(request: StreamingTtsRequest, signal: AbortSignal): Promise<string>;
  onStreamed(request: StreamingTtsRequest): void;
}

/** Plays generated speech, one text at a time. A stopped speech rejects with the cancellation error. */
export class SpeechTurns {
  #turn?: VoiceTurn;
  readonly #kept: KeptSpeech;

  constructor(private readonly means: SpeechMeans) {
    this.#kept = new KeptSpeech(means.sounds);
  }

  async cancel(): Promise<void> {
    this.#turn?.end();
  }

  /** Streams the speech. After a failure it tries once more, and then requests the speech as a whole. */
  async speak(request: StreamingTtsRequest, onTryAgain?: () => void): Promise<void> {
    const turn = this.means.voice.take();
    this.#turn = turn;
    try {
      if (await this.#replay(request, turn)) return;
      const isSpoken = await this.#stream(request, turn, onTryAgain);
      if (!isSpoken) await this.#speakWhole(request, turn);
    } catch (error) {
      throw turn.signal.aborted ? cancellation() : error;
    } finally {
      turn.end();
    }
  }

  /** Gives false if no kept speech can be played. */
  async #replay(request: StreamingTtsRequest, turn: VoiceTurn): Promise<boolean> {
    const source = this.#kept.find(request.requestKey);
    if (source === undefined) return false;
    try {
      await this.#play(source, request, turn);
      return true;
    } catch (error) {
      if (turn.signal.aborted) throw error;
      return false;
    }
  }

  /** Gives false if both tries have failed and the whole speech should be requested. */
  async #stream(
    request: StreamingTtsRequest,
    turn: VoiceTurn,
    onTryAgain?: () => void,
  ): Promise<boolean> {
    const { requestKey, playbackId, speed = 1 } = request;
    for (let tries = 0; tries < STREAMING_TRIES; tries += 1) {
      try {
        const { generated } = await this.means.stream.play(
          {
            request: this.means.describe(request),
            playbackId,
            cacheKey: requestKey,
            speed,
            onStarted: () => request.onPlaybackStart?.(),
            keep: (sound) => this.#kept.keep(requestKey, sound),
          },
          turn,
        );
        if (generated) this.means.onStreamed(request);
        return true;
      } catch (error) {
        const isLast = tries === STREAMING_TRIES - 1 && !this.means.generate;
        const isInVain = isStreamingTtsCancellation(error) || error instanceof NoSoundOutputError;
        if (turn.signal.aborted || isInVain || isLast) throw error;
        onTryAgain?.();
      }
    }
    return false;
  }

  async #speakWhole(request: StreamingTtsRequest, turn: VoiceTurn): Promise<void> {
    const source = await this.means.generate!(request, turn.signal);
    this.#kept.add(request.requestKey, source);
    await this.#play(source, request, turn);
  }

  async #play(source: string, request: StreamingTtsRequest, turn: VoiceTurn): Promise<void> {
    const { speed, onPlaybackStart, requestKey } = request;
    try {
      await this.means.play(source, turn, { speed, onStarted: onPlaybackStart });
    } catch (error) {
      // The kept sound was deleted, for example after a sign-out, or is broken.
      if (!turn.signal.aborted) this.#kept.forget(requestKey);
      throw error;
    }
  }
}
