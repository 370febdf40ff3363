import type { Clock } from "#/platform/scheduling/clock";
import type { EventPosition } from "../hub/protocol";
import { SpeechMeter } from "./SpeechMeter";

/** After such a pause a sentence counts as finished. Without this wait, the phone interrupts one sentence in twelve. */
const NEXT_WORD_MS = 1500;
/** By then a hub with partial texts has sent the first word. */
export const FIRST_WORD_MS = 1000;
/** The pause that ends a sentence for hubs without partial texts. */
const PAUSE_MS = 500;
/** One sentence may come as two final texts. Without this wait, the stop button would lose the second one. */
const NEXT_TEXT_MS = 1500;

type StreamId = EventPosition["streamId"];

/** Tells which speech still lacks its text, and which sentences the hub has heard only in part. */
export class Sentences {
  readonly #meter = new SpeechMeter();
  #loudAt = -Infinity;
  /** The time of the last partial text. Some hubs send none. */
  #wordsAt?: number;
  #finishedAt = -Infinity;
  /** When the speech began that has no final text yet. */
  #textlessSince?: number;
  /** A speaker was cut off, and the hub needs a new audio stream. */
  #isCutOff = false;
  /** The streams in which a speaker was cut off. Their further texts are dropped. */
  readonly #cutStreams = new Set<StreamId>();
  #streamId: StreamId;

  constructor(private readonly clock: Pick<Clock, "now">) {}

  /** Takes sound that is sent to the hub. */
  hear(ms: number, level: number): void {
    if (!this.#meter.hear(ms, level)) return;
    this.#loudAt = this.clock.now();
    this.#textlessSince ??= this.#loudAt;
  }

  /** Takes sound while the microphone is muted. Some devices don't give it. */
  overhear(ms: number, level: number): void {
    if (this.#meter.overhear(ms, level)) this.#loudAt = this.clock.now();
  }

  /** Time since the last sound that was as loud as the speech that the hub understands. */
  get quietMs(): number {
    return this.clock.now() - this.#loudAt;
  }

  /** How long speech has been without a final text, or 0. */
  get textlessMs(): number {
    return this.#textlessSince === undefined ? 0 : this.clock.now() - this.#textlessSince + 1;
  }

  /** The hub may still send a final text, so the stop button keeps the connection open. */
  isTextAwaited(): boolean {
    return this.textlessMs > 0 || this.clock.now() < this.#finishedAt + NEXT_TEXT_MS;
  }

  /** A sentence is being said. */
  isUnderWay(): boolean {
    if (this.#wordsAt === undefined) return this.quietMs < PAUSE_MS;
    const isUnfinished = !!this.#textlessSince && this.#wordsAt > this.#finishedAt;
    if (isUnfinished) return this.clock.now() < this.#wordsAt + NEXT_WORD_MS;
    // The first word may be on its way. Without this wait, a hub that needs 0.3 s for a word gets only a part of every
    // second sentence that begins just before the phone speaks.
    return this.quietMs < PAUSE_MS && this.textlessMs > 0 && this.textlessMs < FIRST_WORD_MS;
  }

  /**
   * Speech has no text, and may still get one. With partial texts it would have come at once, so it was only noise.
   */
  isTextMissing(): boolean {
    return this.textlessMs > 0 && this.#wordsAt === undefined;
  }

  /** It is quiet, and the hub has sent all texts. */
  isOver(): boolean {
    return this.quietMs > FIRST_WORD_MS && this.textlessMs === 0;
  }

  notePartialText(): void {
    this.#wordsAt = this.#textlessSince = this.clock.now();
  }

  noteFinalText(): void {
    this.#textlessSince = undefined;
    this.#finishedAt = this.clock.now();
    this.#meter.noteText();
  }

  /** Takes the stream of a text. Gives false if the speaker was cut off in it. */
  acceptStream({ streamId }: EventPosition): boolean {
    if (this.#isCutOff && streamId) this.#cutStreams.add(streamId);
    if (this.#isCutOff || this.#cutStreams.has(streamId)) return false;
    this.#streamId = streamId;
    return true;
  }

  cutOff(): void {
    this.#isCutOff = true;
    this.#textlessSince = undefined;
    if (this.#streamId) this.#cutStreams.add(this.#streamId);
  }

  needsStream(): boolean {
    return this.#isCutOff;
  }

  beginStream(): void {
    this.#isCutOff = false;
  }

  /** Each session of the hub counts its streams from 1. */
  beginSession(): void {
    this.#cutStreams.clear();
    this.beginStream();
  }

  /** The last sound was only noise. */
  forgetSound(): void {
    this.#textlessSince = undefined;
  }
}
