/*
 * Cuts incoming sound into blocks, has the detector judge them one at a time, and passes each on
 * with its verdict in the order of arrival. `accept` fills a queue that a single `#detect` loop
 * empties. After a failure or `dispose` it stays stopped and ignores further sound.
 */
import {
  localExecutionError,
  LinguisticExecutionError,
} from "#/offline/contract/LinguisticExecutionError";
import { uint8ArrayToBase64 } from "#/platform/pcm/base64";
import { joinBytes, splitPcmFrames } from "#/platform/pcm/frames";
import type { ListeningOptions } from "./LabAudio";

/** The model takes 32 ms at a time. */
const BLOCK_BYTES = 1024;
/**
 * 1024 bytes are 512 samples of 16 bits, which last 32 ms at 16 kHz.
 */
const BLOCK_MS = 32;
/** 30 s. */
const MOST_WAITING_BYTES = 960_000;

/** A model that distinguishes speech from other sound. */
export interface SpeechDetector {
  process(packet: { pcm: string; offsetMs: number; durationMs: number }): Promise<{
    speech?: boolean;
  }>;
  dispose(): Promise<void>;
}

/** Marks each chunk as speech or not before passing it on. */
export class SpeechActivityCapture {
  #rest: Uint8Array = new Uint8Array();
  /**
   * `reset` replaces this array instead of emptying it, which is how `#detect` notices a reset.
   */
  #waiting: Uint8Array[] = [];
  #isBusy = false;
  #isStopped = false;
  #disposed?: Promise<void>;
  readonly #detector: SpeechDetector;
  readonly #options: Pick<ListeningOptions, "onChunk" | "onFailure">;

  constructor(detector: SpeechDetector, options: Pick<ListeningOptions, "onChunk" | "onFailure">) {
    this.#detector = detector;
    this.#options = options;
  }

  accept(chunk: Uint8Array): void {
    if (this.#isStopped) return;
    const { frames, remainder } = splitPcmFrames(joinBytes([this.#rest, chunk]), BLOCK_BYTES);
    this.#rest = remainder;
    this.#waiting.push(...frames);
    // The block under examination still counts, since it leaves the queue only after its verdict.
    if (this.#waiting.length * BLOCK_BYTES > MOST_WAITING_BYTES)
      this.#fail(new LinguisticExecutionError("offline_processingTooSlow"));
    else void this.#detect();
  }

  /** Drops the sound that is still being examined. */
  reset(): void {
    this.#rest = new Uint8Array();
    this.#waiting = [];
  }

  dispose(): Promise<void> {
    this.#isStopped = true;
    this.reset();
    // Repeated calls share one promise, so the detector is released once.
    this.#disposed ??= this.#detector.dispose();
    return this.#disposed;
  }

  async #detect(): Promise<void> {
    // A running loop also picks up blocks added later. A second one would examine the same block
    // twice.
    if (this.#isBusy) return;
    this.#isBusy = true;
    try {
      while (this.#waiting[0]) {
        const waiting = this.#waiting;
        const [block] = waiting;
        const packet = { pcm: uint8ArrayToBase64(block!), offsetMs: 0, durationMs: BLOCK_MS };
        const { speech } = await this.#detector.process(packet);
        // `reset` was called meanwhile.
        if (waiting !== this.#waiting) continue;
        if (typeof speech !== "boolean") throw new Error("offline_invalidResult");
        waiting.shift();
        this.#options.onChunk(block!, speech);
      }
    } catch (error) {
      this.#fail(error);
    } finally {
      this.#isBusy = false;
    }
  }

  #fail(error: unknown): void {
    // Reports at most one failure, and none after `dispose`, when an examination under way may
    // still reject.
    if (this.#isStopped) return;
    this.#isStopped = true;
    this.reset();
    this.#options.onFailure(localExecutionError(error));
  }
}
