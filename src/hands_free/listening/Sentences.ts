import type { Clock } from "#/platform/scheduling/clock";
import type { EventPosition } from "../hub/protocol";
import { SpeechMeter } from "./SpeechMeter";

/** Who has paused for so long has finished, whether the hub has finished the text or not. Others would be cut off. */
const NEXT_WORD_MS = 1500;
/** By then a hub has told the first word of whoever speaks, if it tells any before the last one. */
const FIRST_WORD_MS = 1000;
/** The same by ear, for hubs that tell nothing before a sentence is finished. */
const PAUSE_MS = 500;
/**
 * Whom the hub has written down for so long, and who wasn't once as loud as the others, talks at the next bed. Without
 * this, every third person there is asked to say it again.
 */
const NEIGHBOUR_MS = 8000;
/** What was said in one breath may come as two texts: the stop button would lose the second one. */
const NEXT_TEXT_MS = 1500;

type StreamId = EventPosition["streamId"];

/** What people say, as far as the hub has told it. */
export class Sentences {
  readonly #meter = new SpeechMeter();
  #loudAt = -Infinity;
  /** When the hub last told words of an unfinished one. Some hubs never do. */
  #wordsAt?: number;
  /** Since when it has told them without a pause. */
  #talkingSince = 0;
  #finishedAt = -Infinity;
  /** Since when it owes a finished text. */
  #owedSince?: number;
  /** Somebody was cut off, and there is no new stream yet. */
  #isCutOff = false;
  /** In which somebody was cut off. What the hub still tells of them is half a sentence. */
  readonly #cutStreams = new Set<StreamId>();
  #streamId: StreamId;

  constructor(private readonly clock: Pick<Clock, "now">) {}

  /** Sound that reaches the hub. */
  hear(ms: number, level: number): void {
    if (!this.#meter.hear(ms, level)) return;
    this.#loudAt = this.clock.now();
    this.#owedSince ??= this.#loudAt;
  }

  /** Sound that doesn't. Some devices don't tell it. */
  overhear(ms: number, level: number): void {
    if (this.#meter.overhear(ms, level)) this.#loudAt = this.clock.now();
  }

  /** Since somebody was as loud as those whose words the hub writes down. */
  get quietMs(): number {
    return this.clock.now() - this.#loudAt;
  }

  /** For so long something that was said has had no text, or an unfinished one. */
  get owedMs(): number {
    return this.#owedSince === undefined ? 0 : this.clock.now() - this.#owedSince + 1;
  }

  isTextAwaited(): boolean {
    return this.owedMs > 0 || this.clock.now() < this.#finishedAt + NEXT_TEXT_MS;
  }

  /** Somebody is in the middle of one. */
  isUnderWay(): boolean {
    if (this.#wordsAt === undefined) return this.quietMs < PAUSE_MS;
    const now = this.clock.now();
    const isNeighbour = Math.min(this.quietMs, now - this.#talkingSince) > NEIGHBOUR_MS;
    const isUnfinished = !!this.#owedSince && this.#wordsAt > this.#finishedAt;
    return isUnfinished && !isNeighbour && now < this.#wordsAt + NEXT_WORD_MS;
  }

  /** Somebody was heard of whom the hub has told nothing. Where it tells each word at once, that was a noise. */
  isUntold(): boolean {
    return this.owedMs > 0 && this.#wordsAt === undefined;
  }

  /** Nobody speaks, and the hub has told of whoever did. */
  isOver(): boolean {
    return this.quietMs > FIRST_WORD_MS && !this.isUntold();
  }

  noteWords(): void {
    const now = this.clock.now();
    if (!(now < (this.#wordsAt ?? 0) + NEXT_WORD_MS)) this.#talkingSince = now;
    this.#wordsAt = this.#owedSince = now;
  }

  noteFinished(): void {
    this.#owedSince = undefined;
    this.#finishedAt = this.clock.now();
    this.#meter.noteText();
  }

  /** Whether what the hub tells may be a whole one. */
  isWhole({ streamId }: EventPosition): boolean {
    if (this.#isCutOff && streamId) this.#cutStreams.add(streamId);
    if (this.#isCutOff || this.#cutStreams.has(streamId)) return false;
    this.#streamId = streamId;
    return true;
  }

  cutOff(): void {
    this.#isCutOff = true;
    this.#owedSince = undefined;
    if (this.#streamId) this.#cutStreams.add(this.#streamId);
  }

  needsStream(): boolean {
    return this.#isCutOff;
  }

  beginStream(): void {
    this.#isCutOff = false;
  }

  /** A new session of the hub counts its streams anew. */
  beginSession(): void {
    this.#cutStreams.clear();
    this.beginStream();
  }

  /** It was nobody. */
  forgetSound(): void {
    this.#owedSince = undefined;
  }
}
