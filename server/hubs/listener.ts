import type { Culture } from "../../src/services/records";
import type { Utterance, Utterances } from "../contracts";
import { frameBytes, isLoud, isTone } from "../speech/wav";
import type { HubWays } from "./ways";

const frameMs = 20;
const wordMs = 200;
const closingMs = 300;
/** In a conversation, an utterance ends by then even if the room stays loud. */
const latestClosingMs = 3000;
const quietMs = 700;
const lateTextMs = 2500;

export interface Heard {
  text: string;
  final: boolean;
  /** The share of the utterance that was heard so far, from 0 to 1. */
  share: number;
  utterance: Utterance & { languageCode: Culture };
  /** The index of its culture. */
  side: number;
  speakerId: string;
  offsetMs: number;
  durationMs: number;
}

interface ListenerOptions {
  /** An utterance ends after this silence, or without it at a fixed time after the last word. */
  endingSilenceMs?: number;
  ways?: HubWays;
}

interface Running extends Omit<Heard, "text" | "final" | "share" | "durationMs"> {
  words: string[];
  frames: number;
  toneFrames: number;
  /** The length of the present silence after the last word. */
  silenceMs: number;
}

/** The first part of a text, in whole words. */
export function openingOf(text: string, share: number): string {
  const words = text.match(/\s*\S+/g) ?? [];
  return words.slice(0, Math.ceil(words.length * share)).join("");
}

/**
 * Simulates speech recognition for one client: any loud sound starts the script's next utterance, and a word follows
 * every 200 ms.
 */
export class Listener {
  private rest: Buffer = Buffer.alloc(0);
  private frames = 0;
  private turn = 0;
  private running: Running | undefined;
  private quiet: NodeJS.Timeout | undefined;
  /** Reports a final text that is held back. */
  private owed: (() => void) | undefined;
  private late: NodeJS.Timeout | undefined;

  constructor(
    private readonly utterances: Utterances,
    private readonly cultures: Culture[],
    private readonly report: (heard: Heard) => void,
    private readonly options: ListenerOptions = {},
  ) {}

  hear(pcm: Buffer): void {
    const sound = this.rest.length ? Buffer.concat([this.rest, pcm]) : pcm;
    let at = 0;
    for (; at + frameBytes <= sound.length; at += frameBytes)
      this.hearFrame(sound.subarray(at, at + frameBytes));
    this.rest = Buffer.from(sound.subarray(at));
    clearTimeout(this.quiet);
    if (this.running) this.quiet = setTimeout(() => this.finish(), quietMs);
  }

  /** Makes the utterance in progress final. */
  finish(): void {
    const { running } = this;
    const ways = this.options.ways;
    clearTimeout(this.quiet);
    this.running = undefined;
    if (!running) return;
    this.owed = () => this.tell(running, running.words.length, true);
    if (ways?.has("hasLateTexts")) this.late = setTimeout(() => this.settle(), lateTextMs);
    else if (!ways?.has("losesLastText")) this.settle();
  }

  /** The connection is closed. An unfinished utterance is heard again on the next one. */
  close(): void {
    if (this.running) this.utterances.giveBack(this.running.utterance);
    this.forget();
  }

  forget(): void {
    clearTimeout(this.quiet);
    clearTimeout(this.late);
    this.running = undefined;
    this.owed = undefined;
  }

  private settle(): void {
    clearTimeout(this.late);
    const { owed } = this;
    this.owed = undefined;
    owed?.();
  }

  private hearFrame(frame: Buffer): void {
    if (!this.running && isLoud(frame)) this.running = this.begin();
    this.frames++;
    const { running } = this;
    if (!running) return;
    const { ways } = this.options;
    running.frames++;
    if (isTone(frame)) running.toneFrames++;
    const passed = running.frames * frameMs;
    if (passed === wordMs && running.toneFrames * 2 > running.frames) return this.takeBack(running);
    const spokenMs = running.words.length * wordMs;
    if (passed > spokenMs) {
      running.silenceMs = isLoud(frame) ? 0 : running.silenceMs + frameMs;
      if (this.isOver(running, passed - spokenMs)) this.finish();
    } else if (passed % wordMs === 0) {
      const isLastWord = passed === spokenMs;
      if (!ways?.has("hasNoPartialTexts")) this.tell(running, passed / wordMs, false);
      if (isLastWord && ways?.has("endsInMidSpeech")) this.finish();
    }
  }

  /** It was a cue or an alarm. */
  private takeBack({ utterance, side }: Running): void {
    this.utterances.giveBack(utterance);
    this.turn = side;
    this.running = undefined;
  }

  private isOver({ silenceMs }: Running, sinceLastWordMs: number): boolean {
    const { endingSilenceMs } = this.options;
    return endingSilenceMs === undefined
      ? sinceLastWordMs >= closingMs
      : silenceMs >= endingSilenceMs || sinceLastWordMs >= latestClosingMs;
  }

  private begin(): Running | undefined {
    const { cultures, turn } = this;
    const utterance = this.utterances.next([...cultures.slice(turn), ...cultures.slice(0, turn)]);
    if (!utterance) return undefined;
    this.settle();
    const side = this.sideOf(utterance.languageCode);
    this.turn = (side + 1) % cultures.length;
    return {
      utterance,
      side,
      speakerId: utterance.speakerId ?? `Guest-${side + 1}`,
      words: utterance.text.match(/\s*\S+/g) ?? [],
      offsetMs: this.frames * frameMs,
      frames: 0,
      toneFrames: 0,
      silenceMs: 0,
    };
  }

  private sideOf(culture: Culture): number {
    const exact = this.cultures.indexOf(culture);
    if (exact >= 0) return exact;
    const language = culture.split("-")[0];
    return Math.max(
      0,
      this.cultures.findIndex((other) => other.split("-")[0] === language),
    );
  }

  private tell(running: Running, count: number, final: boolean): void {
    const { utterance, side, speakerId, offsetMs, words, frames } = running;
    this.report({
      utterance,
      side,
      speakerId,
      offsetMs,
      text: final ? utterance.text : words.slice(0, count).join("").trimStart(),
      final,
      share: words.length ? count / words.length : 1,
      durationMs: frames * frameMs,
    });
  }
}
