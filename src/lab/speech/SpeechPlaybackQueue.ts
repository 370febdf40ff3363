import type { SegmentPlaybackState } from "#/offline/contract/interaction";
import { withinDeadline } from "#/offline/contract/withinDeadline";
import { joinBytes } from "#/platform/pcm/frames";
import type { LabAudio } from "../audio/LabAudio";
import { LateWork } from "../LateWork";
import { ClipCache } from "./ClipCache";

const MOST_CLIP_BYTES = 16 * 1024 * 1024;
const BYTES_PER_MS = 48;
const MOST_DELAY_MS = 15_000;

interface Output {
  cacheKey: string;
  /** Undefined while the clip is being made. */
  clip?: Uint8Array;
  abort: AbortController;
  /** Completes when the clip was made or has failed. */
  ready: Promise<void>;
}

interface SpeechEvents {
  onState(segmentId: string, state: SegmentPlaybackState): void;
  /** A clip is ready to be played, or was given up because it took too long. */
  onReady(): void;
  onFailure(message: string): void;
}

/** Makes a clip: hands over its pieces and completes after the last. */
type ClipProducer = (push: (piece: Uint8Array) => void, signal: AbortSignal) => Promise<void>;

interface PlaybackWalk {
  /** In the order of their playback, which ends before the first blocked one. */
  items: { segmentId: string; isBlocked: boolean }[];
  isWanted(): boolean;
  beforeEach(): Promise<void>;
}

type PlaybackAudio = Pick<LabAudio, "enqueue" | "finishPlayback" | "cancelPlayback">;

/** Makes the speech of several segments at a time, and plays it one after another. */
export class SpeechPlaybackQueue {
  events: SpeechEvents = { onState() {}, onReady() {}, onFailure() {} };
  readonly #audio: PlaybackAudio;
  readonly #outputs = new Map<string, Output>();
  readonly #cache = new ClipCache();
  #playing?: Promise<void>;
  /** Grows when the playback is cancelled. */
  #run = 0;

  constructor(audio: PlaybackAudio) {
    this.#audio = audio;
  }

  has(segmentId: string, cacheKey?: string): boolean {
    const output = this.#outputs.get(segmentId);
    return !!output && (cacheKey === undefined || output.cacheKey === cacheKey);
  }

  prepare(segmentId: string, cacheKey: string, produce: ClipProducer): void {
    if (this.prepareCached(segmentId, cacheKey)) return;
    const output = this.#add(segmentId, cacheKey);
    output.ready = this.#collect(segmentId, output, produce);
  }

  /** Returns false if the speech has to be made. */
  prepareCached(segmentId: string, cacheKey: string): boolean {
    const clip = this.#cache.take(cacheKey);
    if (!clip) return false;
    this.#add(segmentId, cacheKey, clip);
    this.events.onReady();
    return true;
  }

  /** Completes when all clips under way were made or have failed. */
  async waitForPreparation(): Promise<void> {
    await Promise.all([...this.#outputs.values()].map(({ ready }) => ready));
  }

  /** Plays the clips up to the first that isn't ready. A call during a playback returns that one. */
  playReady(walk: PlaybackWalk): Promise<void> {
    this.#playing ??= this.#play(walk).finally(() => {
      this.#playing = undefined;
    });
    return this.#playing;
  }

  cancel(segmentIds: Iterable<string>): void {
    for (const segmentId of segmentIds) {
      this.#outputs.get(segmentId)?.abort.abort();
      this.#outputs.delete(segmentId);
    }
  }

  cancelPlayback(): Promise<void> {
    this.#run += 1;
    return this.#audio.cancelPlayback();
  }

  /** Removes all clips. Completes when the playback has stopped. */
  async stop(): Promise<void> {
    this.cancel([...this.#outputs.keys()]);
    await Promise.allSettled([this.cancelPlayback(), this.#playing]);
  }

  clearCache(): void {
    this.#cache.clear();
  }

  #add(segmentId: string, cacheKey: string, clip?: Uint8Array): Output {
    this.cancel([segmentId]);
    const output = { cacheKey, clip, abort: new AbortController(), ready: Promise.resolve() };
    this.#outputs.set(segmentId, output);
    this.events.onState(segmentId, clip ? "ready" : "queued");
    return output;
  }

  async #collect(segmentId: string, output: Output, produce: ClipProducer): Promise<void> {
    const isWanted = () => this.#outputs.get(segmentId) === output;
    const pieces: Uint8Array[] = [];
    let length = 0;
    try {
      await produce((piece) => {
        if (!isWanted()) return;
        pieces.push(piece);
        length += piece.length;
        if (length > MOST_CLIP_BYTES) throw new Error("Speech output is too large");
      }, output.abort.signal);
      if (!isWanted()) return;
      if (length === 0) throw new Error("No playable audio received");
      output.clip = joinBytes(pieces);
      this.#cache.keep(output.cacheKey, output.clip);
      this.events.onState(segmentId, "ready");
      this.events.onReady();
    } catch (error) {
      if (!isWanted()) return;
      this.events.onState(segmentId, "failed");
      if (error instanceof LateWork) {
        this.cancel([segmentId]);
        return this.events.onReady();
      }
      this.events.onFailure("Speech generation failed. Committed text has been kept.");
    }
  }

  async #play({ items, isWanted, beforeEach }: PlaybackWalk): Promise<void> {
    const run = this.#run;
    for (const { segmentId, isBlocked } of items) {
      if (isBlocked) return;
      const output = this.#outputs.get(segmentId);
      if (!output) continue;
      const { clip } = output;
      const goesOn = () =>
        run === this.#run && isWanted() && this.#outputs.get(segmentId) === output;
      if (!clip || !goesOn()) return;
      await beforeEach();
      if (!goesOn()) return;
      this.events.onState(segmentId, "playing");
      const limitMs = clip.length / BYTES_PER_MS + MOST_DELAY_MS;
      await withinDeadline(this.#audio.enqueue(clip), limitMs);
      await withinDeadline(this.#audio.finishPlayback(), limitMs);
      if (!goesOn()) return;
      this.#outputs.delete(segmentId);
      this.events.onState(segmentId, "played");
    }
  }
}
